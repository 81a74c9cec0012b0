/** The triangle in which video notes are filmed and shown. */
export { innerTriangle, roundedTrianglePath, triangleClip, triangleMaskImage } from "./outline";
export { TriangleCameraPreview, type TriangleCameraPreviewProps } from "./TriangleCameraPreview";
export { RIM_PX, TriangleFrame, type TriangleFrameProps } from "./TriangleFrame";
