/**
 * Parts of the interface whose code loads when they are first shown. Loading can fail: without a network, or when an
 * update has removed the file from the server.
 */
import { type ComponentType, type FunctionComponent, useEffect, useEffectEvent, useState } from "react";
import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";

export type Load<Props> = () => Promise<{ default: ComponentType<Props> }>;

type LazyPart<Props> = FunctionComponent<Props> & {
  /** Fetches the code without showing anything; false when it can't be had now. */
  prefetch(): Promise<boolean>;
};

class Source<Props> {
  component: ComponentType<Props> | undefined;
  constructor(private readonly load: Load<Props>) {}

  fetch = async (): Promise<boolean> => {
    try {
      this.component = (await this.load()).default;
      return true;
    } catch {
      return false;
    }
  };
}

/** Loads the code once for each new `attempt` (0: not yet) and returns it as soon as it is there. */
function useCode<Props>(source: Source<Props>, attempt: number, onMissing: () => void) {
  const [, setThere] = useState(false);
  const tellMissing = useEffectEvent(onMissing);
  useEffect(() => {
    if (!attempt || source.component) return;
    let isWanted = true;
    void source.fetch().then((isThere) => {
      if (!isWanted) return;
      if (isThere) setThere(true);
      else tellMissing();
    });
    return () => {
      isWanted = false;
    };
  }, [source, attempt]);
  return source.component;
}

interface SheetProps {
  /** Without it the sheet is open for as long as it is mounted. */
  open?: boolean;
  onClose: () => void;
}

/** With a network the file must be missing because of an update: only a reloaded page knows the new file names. */
const offerReload = () =>
  navigator.onLine
    ? { action: { label: translate("Перезагрузить"), onClick: () => location.reload() } }
    : undefined;

function Sheet<Props extends SheetProps>({ source, props }: { source: Source<Props>; props: Props }) {
  const Code = useCode(source, props.open === false ? 0 : 1, () => {
    props.onClose();
    toast.error(translate("Не удалось открыть"), { id: "lazy-sheet", ...offerReload() });
  });
  return Code && <Code {...props} />;
}

/**
 * A dialog or sheet over a working screen. If its code can't be loaded, it closes and shows a toast; the next tap tries
 * again.
 */
export function lazySheet<Props extends SheetProps>(load: Load<Props>): LazyPart<Props> {
  const source = new Source(load);
  return Object.assign((props: Props) => <Sheet source={source} props={props} />, { prefetch: source.fetch });
}

const RETRY_MS = 3000;

/** Shown until a part's code is there; `hasFailed` after the first failed try. */
type Waiting<Props> = ComponentType<Props & { hasFailed: boolean }>;

interface PartProps<Props> {
  source: Source<Props>;
  props: Props;
  waiting?: Waiting<Props>;
}

function Part<Props extends object>({ source, props, waiting: Waiting }: PartProps<Props>) {
  const [failures, setFailures] = useState(0);
  const Code = useCode(source, failures + 1, () => {
    after(RETRY_MS, () => setFailures(failures + 1));
  });
  if (Code) return <Code {...props} />;
  return Waiting && <Waiting {...props} hasFailed={failures > 0} />;
}

/** A part that nobody opens by a tap, or that has to appear: tries again until its code is there. */
export function lazyPart<Props extends object>(load: Load<Props>, waiting?: Waiting<Props>): LazyPart<Props> {
  const source = new Source(load);
  return Object.assign((props: Props) => <Part source={source} props={props} waiting={waiting} />, {
    prefetch: source.fetch,
  });
}
