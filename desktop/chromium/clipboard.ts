/*
 * Reads and writes the clipboard's text through a command of the system, chosen by platform:
 * reading takes the program's output, writing feeds its input.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";

const run = promisify(execFile);

type Command = [program: string, ...args: string[]];
const READ: Partial<Record<NodeJS.Platform, Command>> = {
  linux: ["xclip", "-selection", "clipboard", "-o"],
  darwin: ["pbpaste"],
  win32: ["powershell", "-command", "Get-Clipboard"],
};
const WRITE: Partial<Record<NodeJS.Platform, Command>> = {
  linux: ["xclip", "-selection", "clipboard"],
  darwin: ["pbcopy"],
  win32: ["clip"],
};

/** Fails where the system's tool for it is missing. */
export async function readClipboard(): Promise<string> {
  const [program = "", ...args] = READ[process.platform] ?? [];
  return (await run(program, args)).stdout;
}

export function writeClipboard(text: string): void {
  const [program = "", ...args] = WRITE[process.platform] ?? [];
  // Nobody waits for this program. The empty callback and the handler on its input swallow
  // failures, which would otherwise surface as unhandled errors.
  const child = execFile(program, args, () => {});
  child.stdin?.on("error", () => {}).end(text);
}
