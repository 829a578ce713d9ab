/*
 * When the application loads, gives the desktop a page for each entry that has a script address.
 * The bundle is read from the build folder inside the callback, so the loop itself reads no file.
 * Our bundle and the stranger's script then go into one document, whose policy starts from nothing
 * and lets in the entry's sources, or the origin of its script if it names none.
 */
import { randomBytes } from "node:crypto";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getPathToApplicationInjectable } from "#core/desktop-operations/main/contracts.ts";
import type { LonePage } from "#desktop/main/pages/page-server.ts";
import { type StrangersPage, strangersPageInjectionToken } from "../contracts.ts";

const writePage = (
  { scriptAddress, sources = new URL(scriptAddress).origin }: StrangersPage,
  ownScript: string,
): LonePage => {
  // Both script elements and the policy carry this same value, or the browser would refuse to run
  // our inline script.
  const nonce = randomBytes(16).toString("base64");

  // Ours stands inline before the other script, so what it sets up is in place before that one can
  // run or fail.
  return {
    html: `<!doctype html>
<html>
<head><meta charset="utf-8"><title>Ostrel</title></head>
<body>
<script nonce="${nonce}">${ownScript}</script>
<script nonce="${nonce}" id="strangers-script" async src="${encodeURI(scriptAddress)}"></script>
</body>
</html>`,
    contentSecurityPolicy: [
      "default-src 'none'",
      `script-src 'nonce-${nonce}' ${sources}`,
      `connect-src ${sources}`,
      `frame-src ${sources}`,
      `font-src ${sources} data:`,
      `img-src ${sources} data: blob:`,
      `media-src ${sources} data: blob:`,
      `style-src ${sources} 'unsafe-inline'`,
    ].join("; "),
  };
};

export const serveStrangersPagesInjectable = getInjectable({
  id: "serve-strangers-pages",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const folder = join(di.inject(getPathToApplicationInjectable)(), "static", "build");

      for (const page of di.injectMany(strangersPageInjectionToken)) {
        if (page.scriptAddress) {
          di.inject(desktopInjectionToken).serveAlone(page.name, async () =>
            writePage(page, await readFile(join(folder, page.bundle), "utf8")),
          );
        }
      }
    },
  }),
});
