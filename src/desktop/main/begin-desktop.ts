import { createHash } from "node:crypto";
import { findBrowser } from "./browser/find-browser.ts";
import { type Browser, startBrowser } from "./browser/start-browser.ts";
import { createServerKey, type ServerKey } from "./pages/server-key.ts";

/** A browser that is starting, and knows the key by which our pages are served. */
export type DesktopBeginning = {
  readonly serverKey: ServerKey;
  readonly port: number;
  readonly browser: Promise<Browser>;
};

/**
 * Where our pages are served unless somebody else is there. The browser keeps scripts compiled by their
 * address, and so a window need not compile its own at every start. No system gives such ports to others
 * by itself.
 */
const getPort = (userDataFolder: string) =>
  20_000 + (createHash("sha256").update(userDataFolder).digest().readUInt16BE() % 10_000);

/** Begins what takes longest of the desktop shell, so that everything else can load beside it. */
export const beginDesktop = ({
  name,
  userDataFolder,
  browserSwitches,
}: {
  /** Names the windows to the window manager. */
  readonly name: string;
  readonly userDataFolder: string;
  readonly browserSwitches: readonly string[];
}): DesktopBeginning => {
  const serverKey = createServerKey();

  const start = async () =>
    startBrowser({
      browser: findBrowser(),
      userDataFolder,
      windowClass: name,
      publicKeyHash: serverKey.publicKeyHash,
      switches: browserSwitches,
    });

  const browser = start();
  // Whoever goes on with the shell hears of a failure, however late that is.
  browser.catch(() => {});

  return { serverKey, port: getPort(userDataFolder), browser };
};
