import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { createDevTools, type DevTools } from "./devtools.ts";
import { prepareProfile } from "./profile.ts";

export type Browser = {
  readonly devTools: DevTools;
  /** Opens an application window that loads the address; it is attached to `devTools` by itself. */
  readonly openWindow: (address: string) => void;
  readonly ended: Promise<void>;
  readonly end: () => Promise<void>;
};

const switches = [
  // The bar that warns of the certificate switch is for people who browse; here it would stand in the application.
  "--test-type",
  "--no-first-run",
  "--no-default-browser-check",
  "--hide-crash-restore-bubble",
  "--password-store=basic",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-default-apps",
  "--disable-domain-reliability",
  "--disable-extensions",
  "--disable-sync",
  "--no-pings",
  // Watches and logs go on while another window covers ours.
  "--disable-background-timer-throttling",
  "--disable-backgrounding-occluded-windows",
  "--disable-renderer-backgrounding",
  // Our pages live on this machine, wherever a proxy or a hosts file would send their name.
  "--host-resolver-rules=MAP *.localhost 127.0.0.1",
];

// Without its sandbox the browser is less safe, but for root it starts in no other way.
const switchesForRoot = process.getuid?.() === 0 ? ["--no-sandbox"] : [];

/**
 * Starts the browser that draws the windows, without a window yet. Its pipes are the only way to
 * drive it, and it ends when they close: so it never outlives the main process.
 */
export const startBrowser = (options: {
  readonly browser: string;
  readonly userDataFolder: string;
  readonly windowClass: string;
  readonly publicKeyHash: string;
  readonly switches: readonly string[];
}): Browser => {
  const { browser, userDataFolder, windowClass, publicKeyHash } = options;

  const shared = [
    `--user-data-dir=${prepareProfile(browser, userDataFolder)}`,
    `--class=${windowClass}`,
    `--ignore-certificate-errors-spki-list=${publicKeyHash}`,
    ...switches,
    ...switchesForRoot,
    ...options.switches,
  ];

  const child: ChildProcess = spawn(
    browser,
    [...shared, "--remote-debugging-pipe", "--no-startup-window"],
    { stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"] },
  );

  const ended = new Promise<void>((resolve, reject) => {
    child.once("error", reject);
    child.once("exit", () => resolve());
  });

  const devTools = createDevTools(child.stdio[3] as Writable, child.stdio[4] as Readable);

  return {
    devTools,
    openWindow: (address) => {
      // A second start hands its arguments over to the running browser and ends.
      spawn(browser, [...shared, `--app=${address}`], { stdio: "ignore" });
    },
    ended,
    end: async () => {
      await devTools.send("Browser.close").catch(() => child.kill("SIGKILL"));
      await ended;
    },
  };
};
