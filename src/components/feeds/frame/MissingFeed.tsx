import { MissingPart, PageHeader } from "@/components/kit";
import type { ChannelViewProps } from ".";

/** The header's place leads back to the list meanwhile. */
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
