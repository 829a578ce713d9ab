import { createHash } from "node:crypto";
import {
  existsSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readlinkSync,
  rmdirSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { homedir, hostname } from "node:os";
import { basename, dirname, join } from "node:path";

/** What a browser offers its user and an application's window must not. */
const preferences = {
  autofill: { credit_card_enabled: false, profile_enabled: false },
  // The window manager draws the frame.
  browser: { custom_chrome_frame: false },
  credentials_enable_service: false,
  // It would ask its maker's servers about each password that is entered.
  profile: { password_manager_enabled: false, password_manager_leak_detection: false },
  translate: { enabled: false },
};

/** Such a browser may write to its own folder only. */
const isFromSnap = (browser: string) => browser.startsWith("/snap/");

const parentOf = (browser: string, userDataFolder: string) =>
  isFromSnap(browser) ? join(homedir(), "snap", "chromium", "common", "ostrel") : userDataFolder;

const sessionStorageOf = (profile: string) => join(profile, "Default", "Session Storage");

/** What the names of a profile's folders in the memory begin with. */
const inMemoryOf = (profile: string) =>
  `/dev/shm/ostrel-${createHash("sha256").update(profile).digest("hex").slice(0, 16)}-`;

const readLink = (path: string) =>
  lstatSync(path, { throwIfNoEntry: false })?.isSymbolicLink() ? readlinkSync(path) : undefined;

/** Removes what pages kept for the next page, as the browser ends. */
export const removeSessionStorage = (profile: string): void => {
  const path = sessionStorageOf(profile);
  const target = readLink(path);

  // A link that somebody else has put there leads to what is his.
  if (target?.startsWith(inMemoryOf(profile)) && dirname(target) === "/dev/shm") {
    // Processes that the browser left behind may still write there.
    rmSync(target, { recursive: true, force: true, maxRetries: 5 });
  }

  rmSync(path, { recursive: true, force: true });
};

/**
 * Pages keep what may be secret in session storage, such as the screens of terminals. So its folder lies in the
 * memory of Linux. Elsewhere a file stands in its place: then the browser tries for seconds, in which pages that
 * use the storage hang, and keeps all in its own memory.
 */
const keepSessionStorageOffDisk = (browser: string, profile: string) => {
  removeSessionStorage(profile);

  if (existsSync("/dev/shm") && !isFromSnap(browser)) {
    symlinkSync(mkdtempSync(inMemoryOf(profile)), sessionStorageOf(profile));
  } else {
    writeFileSync(sessionStorageOf(profile), "");
  }
};

/** Empty when there is no such process. */
const readCommand = (process: string) => {
  try {
    return readFileSync(`/proc/${process}/cmdline`, "utf8");
  } catch {
    return "";
  }
};

/**
 * Browsers keep to a lock that one on a computer of another name has left behind, or one before a backup. No other
 * application has the profile, so only a browser that is still ending may hold it.
 */
const removeStaleLock = (profile: string) => {
  const path = join(profile, "SingletonLock");
  const [, host, process] = /^(.*)-(\d+)$/.exec(readLink(path) ?? "") ?? [];

  if (process === undefined) {
    return;
  }

  const isHeld = existsSync("/proc/self")
    ? readCommand(process).includes(profile)
    : host === hostname();

  if (!isHeld) {
    rmSync(path, { force: true });
    removeLeftSocket(profile);
  }
};

/** A browser that was killed leaves its socket among the temporary files. */
const removeLeftSocket = (profile: string) => {
  const folder = dirname(readLink(join(profile, "SingletonSocket")) ?? "");

  if (!/^(?:org\.chromium\.Chromium|com\.google\.Chrome)\./.test(basename(folder))) {
    return;
  }

  for (const name of ["SingletonSocket", "SingletonCookie"]) {
    rmSync(join(folder, name), { force: true });
  }

  try {
    rmdirSync(folder);
  } catch {
    // It has gone already, or somebody else keeps something there.
  }
};

/** The browser's own folder, with our settings in it before it first starts. */
export const prepareProfile = (browser: string, userDataFolder: string): string => {
  const profile = join(parentOf(browser, userDataFolder), "Browser");
  const file = join(profile, "Default", "Preferences");

  mkdirSync(join(profile, "Default"), { recursive: true, mode: 0o700 });

  try {
    writeFileSync(file, JSON.stringify(preferences), { flag: "wx" });
  } catch (error) {
    // From its first start on the file is the browser's.
    if ((error as NodeJS.ErrnoException).code !== "EEXIST") {
      // On a full disk it stands there empty.
      rmSync(file, { force: true });
      throw error;
    }
  }

  removeStaleLock(profile);
  keepSessionStorageOffDisk(browser, profile);

  return profile;
};
