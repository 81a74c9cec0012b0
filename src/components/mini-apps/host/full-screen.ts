/** The client's own questions and rings would never be seen under a full-screen page. */
export const leaveFullScreen = (): void => {
  if (document.fullscreenElement) void document.exitFullscreen().catch(() => {});
};
