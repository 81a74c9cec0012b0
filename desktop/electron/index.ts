/** The program's first file under Electron. */
import { app } from "electron";
import { readConfig } from "../config";
import { startShell } from "../main";
import { createElectronHost } from "./host";

void startShell(createElectronHost(), readConfig(app.isPackaged));
