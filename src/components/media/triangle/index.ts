/** The triangle in which video notes are filmed and shown. */
export { innerTriangle, roundedTrianglePath, triangleClip, triangleMaskImage } from "./outline";
export { TriangleCameraPreview } from "./TriangleCameraPreview";
export { RIM_PX, TriangleFrame } from "./TriangleFrame";
