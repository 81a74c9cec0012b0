import { isPhoneApp } from "@/platform/host";
import { GroupCall, type GroupCallOptions } from "../group";
import type { CallDevices, CallLink } from "../link/CallLink";
import { CallService, type CallServiceOptions, type PairEngine, type RunningCall } from "../pair";
import {
  type NativeCallMedia,
  NativeCallService,
  NativeGroupCall,
  type NativeGroupCallMedia,
} from "../phone";

/** Callbacks that take what either kind of engine tells. */
type Both<Options, NativeMedia> = Omit<Options, "onMedia"> & {
  onMedia: (
    media: (Options extends { onMedia: (media: infer Media) => void } ? Media : never) | NativeMedia,
  ) => void;
};

/** Others have been called in: the running call goes on in the group engine. False without one. */
const moving =
  <Devices extends CallDevices<Link>, Link extends CallLink>(
    pair: Pick<PairEngine<Devices, Link, unknown>, "detach">,
    group: { adopt(running: RunningCall<Devices, Link>): void },
  ) =>
  (): boolean => {
    const running = pair.detach();
    if (running) group.adopt(running);
    return running !== null;
  };

/** In the phone apps the plugin carries calls, elsewhere the page itself. */
export function makeEngines(
  forPair: Both<CallServiceOptions, NativeCallMedia>,
  forGroup: Both<GroupCallOptions, NativeGroupCallMedia>,
) {
  if (isPhoneApp()) {
    const pair = new NativeCallService(forPair);
    const group = new NativeGroupCall(forGroup);
    return { pair, group, move: moving(pair, group), phone: { pair, group }, page: null };
  }
  const pair = new CallService(forPair);
  const group = new GroupCall(forGroup);
  return { pair, group, move: moving(pair, group), phone: null, page: { pair, group } };
}

export type Engines = ReturnType<typeof makeEngines>;
