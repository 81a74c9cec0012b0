import { lazySheet } from "@/platform/lazy";
import type { PhotoEditorProps } from "./PhotoEditor";

const EditorLayer = lazySheet<PhotoEditorProps & { onClose: () => void }>(() => import("./PhotoEditor"));

/** Paints on a photo that is about to be sent, crops, turns and mirrors it. */
export const PhotoEditor = (props: PhotoEditorProps) => <EditorLayer {...props} onClose={props.onCancel} />;

/** The user's own drawings, and a new one. */
export const GraffitiSheet = lazySheet(() => import("./GraffitiSheet"));
