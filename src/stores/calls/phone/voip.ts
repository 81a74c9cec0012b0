import { type PhonePlugins, phonePlugin, type SystemCall, type SystemCallEvents } from "@/platform/host";
import { describeLogValue } from "@/platform/log";

async function ask<Answer>(
  act: (plugin: PhonePlugins["Voip"]) => Promise<Answer>,
): Promise<Answer | undefined> {
  const plugin = phonePlugin("Voip");
  if (!plugin) return undefined;
  try {
    return await act(plugin);
  } catch (error) {
    console.debug(`[voip] ${describeLogValue(error)}`);
    return undefined;
  }
}

/** The phone's own call screen, which rings while the client sleeps. Outside the phone apps there is none. */
export const voipBridge = {
  register: () => ask((plugin) => plugin.register()),
  /** A call that was taken there, or only rang, while the client wasn't running. */
  async getPendingAnswer(): Promise<{ call: SystemCall; answered: boolean } | undefined> {
    const pending = await ask((plugin) => plugin.getPendingAnswer());
    return pending?.call ? { call: pending.call, answered: pending.answered !== false } : undefined;
  },
  reportIncomingCall: (call: SystemCall) => ask((plugin) => plugin.reportIncomingCall(call)),
  reportOutgoingCall: (callId: string, name: string) =>
    ask((plugin) => plugin.reportOutgoingCall({ callId, name })),
  reportConnected: (callId: string) => ask((plugin) => plugin.reportConnected({ callId })),
  /** `automatic`: the client's own wish, which a headset may overrule. */
  setSpeaker: (enabled: boolean, automatic = false) =>
    ask((plugin) => plugin.setSpeaker({ enabled, automatic })),
  endCall: (callId: string) => ask((plugin) => plugin.endCall({ callId })),
  on<Event extends keyof SystemCallEvents>(
    event: Event,
    listener: (heard: SystemCallEvents[Event]) => void,
  ): () => void {
    const handle = ask((plugin) => plugin.addListener(event, listener));
    return () => void handle.then((held) => held?.remove()).catch(() => {});
  },
};
