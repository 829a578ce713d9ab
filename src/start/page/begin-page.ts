import { showLastTheme } from "#settings/themes/page/contracts.ts";

// Loaded before the window's bundle, and all that the first drawing waits for. Should the bundle fail to
// load, the page reloads once it is served again.

showLastTheme();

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

addEventListener(
  "error",
  ({ target }) => {
    if (target instanceof HTMLScriptElement && new URL(target.src).pathname === bundlePath) {
      reloadOnceServed();
    }
  },
  { capture: true },
);
