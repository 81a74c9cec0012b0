import { html } from "hono/html";
import type { AppVersionFile } from "@/server/api/records";

/** Where a browser gets the apps from. */
export const downloadsPage = ({ version, notes = "", files = {} }: AppVersionFile) => html`<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>OVK</title>
<link rel="icon" href="data:,">
<h1>OVK ${version}</h1>
<p>${notes}</p>
<ul>${Object.entries(files).map(([target, address]) => html`<li><a href="${address}">${target}</a></li>`)}</ul>
`;
