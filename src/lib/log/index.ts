// Placeholder until the log is built: the door's names and types stand.
export type AppLogLevel = "info" | "warn" | "error";
/**
 * Takes the level first, so that each method of `appLog` is bound to its own.
 */
const write = (_level: AppLogLevel) => (_message: unknown) => {};
export const appLog = { info: write("info"), warn: write("warn"), error: write("error") };
export const appLogCount = (): number => 0;
export const formatAppLog = (_count?: number): string => "";
export const installAppLogHooks = (): void => {};
/**
 * An Error gives its name and message without the stack; a plain object gives "[object Object]".
 */
export const describeLogValue = (value: unknown): string => String(value);
export const markBusy = (_name: string, _on: boolean): void => {};
/**
 * Returns the task's own promise, so a result or a rejection reaches the caller unchanged.
 */
export const runBusy = <T>(_name: string, task: () => Promise<T>): Promise<T> => task();
export const isBusy = (): boolean => false;
export const setKeepAwake = (_reason: string, _on: boolean): void => {};
