/** For what must be seen at once: it would stay unseen below a film or a bot's page that fills the whole screen. */
export const leaveFullScreen = (): void => {
  if (document.fullscreenElement) void document.exitFullscreen().catch(() => {});
};
