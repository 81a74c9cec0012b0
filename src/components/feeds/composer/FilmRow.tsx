/*
 * Draws the controls for filming a triangular video message: a row with the live preview, the
 * timer and the cancel button, and a group of icon buttons. Both parts read the same two stores of
 * one `Filming`, the recorder's state and its own busy and flipped flags, and keep no state
 * themselves. Taps go back to `Filming`, whose stores then change what is drawn. The row exists
 * only during a recording, while the main button is there before it too, because the same button
 * starts and publishes.
 */
import { CaretsToAxisDashedHorizontal, SwitchCamera, Triangle } from "lucide-react";
import { formatNoteTime } from "@/components/content/video-notes";
import { IconButton, MaskIcon, Spinner } from "@/components/kit";
import { TriangleCameraPreview } from "@/components/media/triangle";
import { translate, translateInContext } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Filming } from "./Filming";

/** What the camera sees, and for how long. */
export function FilmRow({ filming }: { filming: Filming }) {
  // Both stores are read before the early return below, since React needs the same hooks in the
  // same order on each render.
  const { recording, seconds, stream, facing } = useStore(filming.recorder.state);
  const { isFlipped, isBusy } = useStore(filming.state);
  if (!recording) return null;
  return (
    <div className="flex flex-wrap items-center justify-center gap-x-4 gap-y-2 p-2">
      <TriangleCameraPreview
        stream={stream}
        facing={facing}
        flip={isFlipped}
        dimmed={isBusy}
        onToggleFlip={filming.flip}
      />
      <div className="grid min-w-40 flex-1 justify-items-start gap-1">
        <p className="figures text-row font-semibold">
          {translate("Запись")} · <span role="timer">{formatNoteTime(seconds)}</span>
        </p>
        <p className="text-small text-muted-foreground">{translate("Тап по треугольнику — опубликовать")}</p>
        <button
          type="button"
          onClick={filming.cancel}
          className="press touch-area text-small font-semibold text-destructive"
        >
          {translateInContext("recording", "Отменить")}
        </button>
      </div>
    </div>
  );
}

/** In place of the button that publishes, while nothing is written. */
export function FilmButtons({ filming }: { filming: Filming }) {
  // `canSwitch` matters only together with `recording`: before a take begins there is just the
  // button that starts it.
  const { recording, canSwitch } = useStore(filming.recorder.state);
  // `toggleVideoRecording` holds `isBusy` from the tap until the camera has started or stopped, so
  // the spinner covers both waits and the disabled button takes no second tap. `isFlipped` is read
  // once more when the take is finished, so the last flip before that decides how the video is
  // published.
  const { isFlipped, isBusy } = useStore(filming.state);
  return (
    <>
      {recording && (
        <IconButton
          // names what a tap does
          label={translate(isFlipped ? "Треугольник вершиной вверх" : "Треугольник вершиной вниз")}
          onClick={filming.flip}
        >
          <CaretsToAxisDashedHorizontal size={20} />
        </IconButton>
      )}
      {recording && canSwitch && (
        <IconButton label={translate("Сменить камеру")} onClick={() => void filming.switchCamera()}>
          <SwitchCamera size={20} />
        </IconButton>
      )}
      <IconButton
        label={translate(recording ? "Опубликовать видео" : "Записать треугольник")}
        variant={recording ? "primary" : "plain"}
        disabled={isBusy}
        onClick={() => void filming.toggleVideoRecording()}
      >
        {isBusy ? (
          <Spinner />
        ) : recording ? (
          <Triangle size={20} fill="currentColor" />
        ) : (
          <MaskIcon name="camera" size={22} />
        )}
      </IconButton>
    </>
  );
}
