import { passOnPageKey, receivePageKey } from "#desktop/page/page-key.ts";
import { showLastTheme } from "#settings/themes/page/contracts.ts";

// All that the first drawing waits for. The window's bundle keeps the page busy for a while, so it runs after
// that.

/** What the window's bundle imports, as the build knows it. */
declare const windowChunks: readonly string[];

const bundlePath = "/build/ostrel.js";
const retryDelay = 1_000;

const reloadOnceServed = () => {
  setTimeout(async () => {
    const answer = await fetch(bundlePath, { method: "HEAD", cache: "no-store" }).catch(() => null);

    if (answer?.ok) {
      location.reload();
    } else {
      reloadOnceServed();
    }
  }, retryDelay);
};

// The browser would find each only once it has read who imports it.
for (const href of windowChunks) {
  document.head.append(
    Object.assign(document.createElement("link"), { rel: "modulepreload", href }),
  );
}

// Main gives it as soon as the document stands.
const pageKey = receivePageKey();

const runBundle = () => {
  const script = document.createElement("script");
  script.type = "module";
  script.src = bundlePath;
  script.addEventListener("load", async () => passOnPageKey(await pageKey));
  script.addEventListener("error", reloadOnceServed);
  document.head.append(script);
};

showLastTheme();

if (document.hidden) {
  // It is not drawn before the user looks at it.
  runBundle();
} else {
  requestAnimationFrame(() => setTimeout(runBundle));
}
