import { MissingPart, PageHeader } from "@/components/kit";
import type { ChannelViewProps } from ".";

/** If the feed's code can't be loaded, the header still leads back to the list. */
export function MissingFeed({ hasFailed, title, onBack }: ChannelViewProps & { hasFailed: boolean }) {
  return (
    hasFailed && (
      <section aria-label={title} className="relative h-full bg-chat-canvas">
        {onBack && <PageHeader title={title} onBack={onBack} />}
        <MissingPart />
      </section>
    )
  );
}
