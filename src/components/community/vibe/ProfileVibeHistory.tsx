/*
 * Shows the user's own score with the list of what changed it. The history is fetched once when
 * the page opens; until it arrives, or if that fails, a note stands in its place. Lines then draws
 * the score card and one Line for each entry, with a picture on the left, the texts in the middle
 * and the points on the right. Entries with a known person lead to that person's profile, the
 * others cannot be clicked.
 */
import { Sparkles } from "lucide-react";
import { useEffect, useState } from "react";
import { useNavigate } from "react-router";
import { Avatar, CachedImage, Card, classes, SettingsCard, SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { VibeHistory, VibeHistoryItem } from "@/server/api/records";
import { useSignedMedia } from "@/server/media";
import { lineMark, lineText, lineTime, pointsText } from "./history-lines";
import { VibeBar } from "./VibeBar";

/** Everything that changed the own score, and the score as it really is. */
export default function ProfileVibeHistory() {
  const t = useT();
  // Three states in one value: null while loading, "failed" after an error, otherwise the history
  // itself. Both of the first two must be ruled out before Lines may have it.
  const [history, setHistory] = useState<VibeHistory | "failed" | null>(null);
  useEffect(() => {
    // The failure handler is the second argument of then(), so the promise is settled either way
    // and no rejection is left unhandled.
    api.vibeHistory().then(setHistory, () => setHistory("failed"));
  }, []);
  // Inside the note's branch history is either null or "failed", so its truth alone picks the
  // text.
  return (
    <SettingsPage title={t("Кто поднимал вайб")} className="gap-4">
      {history === null || history === "failed" ? (
        <Note>{t(history ? "Не удалось загрузить историю вайба" : "Загрузка…")}</Note>
      ) : (
        <Lines history={history} />
      )}
    </SettingsPage>
  );
}

const Note = ({ children }: { children: string }) => (
  <p role="status" className="px-4 py-10 text-center text-row text-balance text-muted-foreground">
    {children}
  </p>
);

/**
 * Items default to an empty list, so a reply without them shows the note about an empty history
 * instead of breaking on items.length.
 */
function Lines({ history: { vibe, silent, items = [] } }: { history: VibeHistory }) {
  const t = useT();
  // The key of a line joins its time with its index, as two entries may carry the same time and
  // the time alone would then not be unique.
  return (
    <>
      <Card className="grid gap-2.5 px-4 py-3.5">
        <p className="flex items-center gap-2 text-row">
          <Sparkles size={20} aria-hidden className="text-primary" />
          <span className="flex-1">{t("Вайбометр")}</span>
          <span className="figures text-title font-semibold">{vibe}</span>
        </p>
        <VibeBar vibe={vibe} />
        {silent && (
          <p className="text-small text-muted-foreground">
            {t("Пока выключен звук входящих, другим вайбометр показывает минус. Здесь — настоящий.")}
          </p>
        )}
      </Card>
      {items.length === 0 ? (
        <Note>
          {t(
            "Пока никто не поднимал ваш вайб. Его поднимают в профиле, лайком сохранёнки и голосами за идеи.",
          )}
        </Note>
      ) : (
        <>
          <SettingsCard>
            {items.map((item, index) => (
              <Line key={`${item.at} ${index}`} item={item} />
            ))}
          </SettingsCard>
          <p className="px-4 text-small text-muted-foreground">
            {t(
              "Анонимные голоса и лайки идей — без имени: так их отдали. Голоса до этого обновления показываются анонимными — тогда выбор «анонимно» не сохранялся.",
            )}
          </p>
        </>
      )}
    </>
  );
}

/**
 * Looked up by the tone that lineMark returns, so a new tone there needs an entry here.
 */
const TONES = {
  bad: "bg-destructive/12 text-destructive",
  good: "bg-primary/12 text-primary",
  plain: "bg-ink/8 text-muted-foreground",
};

function Picture({ item }: { item: VibeHistoryItem }) {
  // A known person is shown by their avatar. Without one, the kind of entry has to be told by an
  // icon, in a circle of the same size so that the texts line up.
  if (item.who)
    return <Avatar id={item.who.id} avatarUrl={item.who.avatar_url} className="size-10 shrink-0" />;
  const { icon: Icon, tone } = lineMark(item);
  return (
    <span className={classes("grid size-10 shrink-0 place-items-center rounded-pill", TONES[tone])}>
      <Icon size={19} aria-hidden />
    </span>
  );
}

function Thumbnail({ image }: { image: string }) {
  const url = useSignedMedia(image);
  // Until there is an address for the image, a grey square of the same size holds its place, so
  // the line does not jump when the picture comes.
  return url ? (
    <CachedImage src={url} className="size-10 shrink-0 rounded-[8px] object-cover" />
  ) : (
    <span className="size-10 shrink-0 rounded-[8px] bg-ink/8" />
  );
}

function Line({ item }: { item: VibeHistoryItem }) {
  const navigate = useNavigate();
  // The idea, the playlist and the image are optional and take no room when missing. Points below
  // 0 are drawn in the destructive colour; 0 and above in the primary one.
  const { who, idea, playlist, image, at, points } = item;
  const content = (
    <>
      <Picture item={item} />
      <span className="grid min-w-0 flex-[1_1_6.5rem] gap-0.5">
        <span className="line-clamp-2 text-row [overflow-wrap:anywhere]">{lineText(item)}</span>
        {idea && <span className="line-clamp-2 text-small">«{idea}»</span>}
        {playlist && <span className="truncate text-small">«{playlist}»</span>}
        <span className="text-small text-muted-foreground">{lineTime(at)}</span>
      </span>
      {image && <Thumbnail image={image} />}
      <span
        className={classes(
          "figures ml-auto shrink-0 text-row font-semibold",
          points < 0 ? "text-destructive" : "text-primary",
        )}
      >
        {pointsText(points)}
      </span>
    </>
  );
  // Shared by both forms of the line, so that clickable and plain entries have the same layout.
  const look = "flex w-full flex-wrap items-center gap-3 px-4 py-2.5 text-left";
  // Without a person there is no profile to open, so the line is a plain div and not a button that
  // does nothing.
  if (!who) return <div className={look}>{content}</div>;
  return (
    <button
      type="button"
      onClick={() => navigate(`/u/${encodeURIComponent(who.username)}`)}
      className={classes("focus-inside hover:bg-ink/4 active:bg-ink/8", look)}
    >
      {content}
    </button>
  );
}
