import { spawn } from "node:child_process";
import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { escape as escapeHtml } from "es-toolkit";
import { findBrowser } from "./browser/find-browser.ts";
import { switchesForRoot } from "./browser/start-browser.ts";

const title = "Ostrel could not start";

const getPage = (reason: string, userDataFolder: string | undefined) => `<!doctype html>
<meta charset="utf-8"><meta name="color-scheme" content="light dark"><title>${title}</title>
<style>
  body { margin: 24px; font: 14px/1.5 system-ui; overflow-wrap: anywhere; }
  h1 { margin: 0 0 12px; font-size: 17px; }
  p { margin: 0 0 12px; white-space: pre-wrap; }
  .quiet { opacity: 0.7; }
</style>
<h1>${title}</h1><p>${escapeHtml(reason)}</p>
${userDataFolder ? `<p class="quiet">What Ostrel keeps is in ${escapeHtml(userDataFolder)}</p>` : ""}`;

/** Any of these programs shows it. The folder is the browser's for this one window. */
const script = `
if [ -n "$1" ]; then
  "$1" --app="$2" --user-data-dir="$3" --window-size=560,300 --test-type --no-first-run --no-default-browser-check $4 && shown=1
  rm -rf "$3"
fi
[ -n "$shown" ] || zenity --error --no-markup --title="$5" --text="$6" || kdialog --title "$5" --error "$6" || xmessage "$5
$6"`;

/**
 * Tells in a small window why the application could not start. Who starts it from a menu sees nothing of what it
 * writes. The window outlives this process, and needs nothing that the application keeps.
 */
export const tellFailedStart = (reason: string, userDataFolder?: string): void => {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;

  if (process.platform === "win32" || process.stderr.isTTY || !(DISPLAY || WAYLAND_DISPLAY)) {
    return;
  }

  const prepareBrowser = () => {
    try {
      return [findBrowser(), mkdtempSync(join(tmpdir(), "ostrel-message-"))];
    } catch {
      return ["", ""];
    }
  };

  const [browser = "", profile = ""] = prepareBrowser();
  const page = `data:text/html,${encodeURIComponent(getPage(reason, userDataFolder))}`;
  const parameters = [browser, page, profile, switchesForRoot.join(" "), title, reason];

  spawn("/bin/sh", ["-c", script, "sh", ...parameters], { detached: true, stdio: "ignore" })
    .on("error", () => {})
    .unref();
};
