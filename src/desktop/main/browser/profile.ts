import { mkdirSync, rmSync, statSync, writeFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";

/** What a browser offers its user and an application's window must not. */
const preferences = {
  autofill: { credit_card_enabled: false, profile_enabled: false },
  // The window manager draws the frame.
  browser: { custom_chrome_frame: false },
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  translate: { enabled: false },
};

/** A browser from a snap may write to its own folder only. */
const parentOf = (browser: string, userDataFolder: string) =>
  browser.startsWith("/snap/")
    ? join(homedir(), "snap", "chromium", "common", "ostrel")
    : userDataFolder;

/**
 * Pages keep what may be secret in session storage, such as the screens of terminals. The browser has that in its
 * memory alone when a file stands where its folder would be.
 */
const keepSessionStorageOffDisk = (profile: string) => {
  const path = join(profile, "Default", "Session Storage");

  if (!statSync(path, { throwIfNoEntry: false })?.isFile()) {
    rmSync(path, { recursive: true, force: true });
    writeFileSync(path, "");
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

  keepSessionStorageOffDisk(profile);

  return profile;
};
