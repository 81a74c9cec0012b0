/** The program's first file where Electron can't be had: `node dist-desktop/chromium.cjs <browser>`. */
import { readConfig } from "../config";
import { startShell } from "../main";
import { createChromiumHost } from "./host";

const [, , browser = "chromium"] = process.argv;
void startShell(createChromiumHost(browser), readConfig(false));
