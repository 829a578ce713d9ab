import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { setTimeout } from "node:timers/promises";
import { createDevTools, type DevTools } from "./devtools.ts";
import { handOverToBrowser } from "./hand-over.ts";
import { prepareProfile, removeSessionStorage } from "./profile.ts";

export type Browser = {
  readonly devTools: DevTools;
  /** Opens an application window that loads the address. `devTools` tells when it has come. */
  readonly openWindow: (address: string) => Promise<void>;
  /** Rejects when the browser fails. */
  readonly ended: Promise<void>;
  /** What it has written last to its error output, and why we could not reach it. */
  readonly lastWords: () => string;
  readonly end: () => Promise<void>;
};

const switches = [
  // The bar that warns of the certificate switch is for people who browse; here it would stand in the application.
  "--test-type",
  // Window managers put every new window where it is seen, and it stays blank until we hide it.
  "--window-size=1,1",
  "--no-first-run",
  "--no-default-browser-check",
  "--hide-crash-restore-bubble",
  // With a full disk, the browser would complain of its profile in windows of its own.
  "--noerrdialogs",
  // Else a page that wants to stay must say so within half a second, or its window closes with all that was typed.
  // Whether pages hang is watched by us.
  "--disable-hang-monitor",
  "--password-store=basic",
  // All our pages and scripts.
  "--disk-cache-size=50000000",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-default-apps",
  "--disable-domain-reliability",
  "--disable-extensions",
  "--disable-sync",
  "--no-pings",
  // Fetched in the background, scripts are compiled anew, whatever the browser keeps of them. The others ask
  // its maker's servers, and what else would do so asks a port where nobody listens.
  "--disable-features=BackgroundResourceFetch,NetworkTimeServiceQuerying,OptimizationGuideModelDownloading,OptimizationHints",
  "--gaia-url=https://127.0.0.1:1",
  "--component-updater=url-source=https://127.0.0.1:1/",
  // A page that goes ends its work and its connection. Going back to it must load it anew.
  "--disable-back-forward-cache",
  // Watches and logs go on while another window covers ours.
  "--disable-background-timer-throttling",
  "--disable-backgrounding-occluded-windows",
  "--disable-renderer-backgrounding",
  // Else frames from other servers of this machine could take and replace our cookies.
  "--enable-features=EnablePortBoundCookies,EnableSchemeBoundCookies",
  // Our pages live on this machine, wherever a proxy or a hosts file would send their name.
  "--host-resolver-rules=MAP *.localhost 127.0.0.1",
];

// Wayland lets no application say where its windows stand, nor bring one to the front.
const switchesForWayland = process.env.DISPLAY ? ["--ozone-platform=x11"] : [];

// Without its sandbox the browser is less safe, but for root it starts in no other way.
export const switchesForRoot: readonly string[] = process.getuid?.() === 0 ? ["--no-sandbox"] : [];

/** The exit code of a browser that finds its profile held by one that does not answer. */
const profileInUse = 21;

type BrowserOptions = {
  readonly browser: string;
  readonly userDataFolder: string;
  readonly windowClass: string;
  readonly publicKeyHash: string;
  readonly switches: readonly string[];
};

const launch = (options: BrowserOptions): Browser => {
  const { browser, userDataFolder, windowClass, publicKeyHash } = options;
  const profile = prepareProfile(browser, userDataFolder);

  const argumentsFor = (argument: string) => [
    "--remote-debugging-pipe",
    `--user-data-dir=${profile}`,
    `--class=${windowClass}`,
    `--ignore-certificate-errors-spki-list=${publicKeyHash}`,
    ...switches,
    ...switchesForWayland,
    ...switchesForRoot,
    ...options.switches,
    argument,
  ];

  const start = (argument: string, errors: "pipe" | "ignore") =>
    spawn(browser, argumentsFor(argument), { stdio: ["ignore", "ignore", errors, "pipe", "pipe"] });

  // Started like this, the browser also goes on when its last window has closed.
  const child: ChildProcess = start("--no-startup-window", "pipe");
  let hasEnded = false;
  let lastWords = "";

  const keep = (text: string) => {
    lastWords = (lastWords + text).slice(-1_000);
  };
  child.stderr?.setEncoding("utf8").on("data", keep);
  // The browser ends, without a word, when it can't hear us any more.
  child.stdio[3]?.once("error", (error) => keep(`The way to it broke: ${error.message}\n`));

  const ended = new Promise<void>((resolve, reject) => {
    child.once("error", reject);
    child.once("exit", async (code, signal) => {
      if (code === 0 || code === profileInUse) {
        resolve();
      } else {
        // What it said last may still be on its way.
        await setTimeout(100);
        reject(new Error(`${browser} ended with ${signal ?? `code ${code}`}\n${lastWords}`));
      }

      // Processes that it left behind may hold the other ends.
      for (const stream of child.stdio) {
        stream?.destroy();
      }

      removeSessionStorage(profile);
    });
  });

  const markEnd = () => {
    hasEnded = true;
  };
  ended.then(markEnd, markEnd);

  const devTools = createDevTools(child.stdio[3] as Writable, child.stdio[4] as Readable);

  return {
    devTools,
    openWindow: async (address) => {
      const argument = `--app=${address}`;
      const isTaken = await handOverToBrowser(profile, argumentsFor(argument));

      if (hasEnded) {
        throw new Error(`The browser has ended and opens no window for ${address}`);
      }

      if (!isTaken) {
        // A second browser hands its arguments over and ends. Should the first end just now, the
        // second stays instead, until our end of its pipes closes.
        start(argument, "ignore").on("error", () => {});
      }
    },
    ended,
    lastWords: () => lastWords,
    end: async () => {
      markEnd();
      // The answer may get lost with the browser.
      devTools.send("Browser.close").catch(() => {});
      // How it ended is for those who wait for `ended`.
      await ended.catch(() => {});
    },
  };
};

/** How long the browser of a run that was killed may still hold the profile. */
const patience = 10_000;

/** Pages are written and built for it. */
const oldestVersion = 138;

/**
 * Starts the browser that draws the windows, without a window yet. Its pipes are the only way to
 * drive it, and it ends when they close: so it never outlives the main process for long.
 */
export const startBrowser = async (options: BrowserOptions): Promise<Browser> => {
  const giveUp = performance.now() + patience;

  for (;;) {
    const browser = launch(options);
    const running = await browser.devTools.send("Browser.getVersion").catch(async () => {
      await browser.ended;
    });

    if (running) {
      // Browsers of other makers count their own versions, and name there that of their Chromium.
      const version = Number(/Chrome\/(\d+)/.exec(running.userAgent)?.[1]);

      if (version < oldestVersion) {
        await browser.end();
        throw new Error(
          `Ostrel needs Chromium ${oldestVersion} or later to draw its windows, and ${options.browser} is version ${version}: update it, or set OSTREL_BROWSER to the path of a newer Chromium-family browser.`,
        );
      }

      return browser;
    }

    if (performance.now() > giveUp) {
      throw new Error(`${options.browser} ended as soon as it was started`);
    }

    await setTimeout(200);
  }
};
