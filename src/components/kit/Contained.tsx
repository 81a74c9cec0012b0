import { Component, type ReactNode } from "react";
import { appLog, describeLogValue } from "@/platform/log";

/** One piece of many: when it can't be drawn it is left out, and the others stand. */
export class Contained extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown): void {
    appLog.error(`render: ${describeLogValue(error)}`);
  }

  override render(): ReactNode {
    return !this.state.hasFailed && this.props.children;
  }
}
