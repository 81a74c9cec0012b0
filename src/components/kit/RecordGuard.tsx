import { Component, type ReactNode } from "react";
import { messageOf } from "@/platform/errors";
import { appLog } from "@/platform/log";

interface RecordGuardProps {
  /** What is drawn: a changed one gets another try. */
  record: unknown;
  /** What stands there when it can't be drawn. */
  instead: ReactNode;
  children: ReactNode;
}

/** A damaged record costs its own place and not the screen, which would fail again after every reload. */
export class RecordGuard extends Component<RecordGuardProps, { record: unknown; hasFailed: boolean }> {
  override state = { record: this.props.record, hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  static getDerivedStateFromProps({ record }: RecordGuardProps, state: { record: unknown }) {
    return record === state.record ? null : { record, hasFailed: false };
  }

  override componentDidCatch(error: unknown): void {
    appLog.error(`record: ${messageOf(error)}`);
  }

  override render(): ReactNode {
    return this.state.hasFailed ? this.props.instead : this.props.children;
  }
}
