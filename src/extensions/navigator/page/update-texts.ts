/*
 * Holds the wording for updates and safe mode that the rows and the menu share, so that both
 * explain a state alike. The functions work from the record alone and change nothing. Where
 * several states hold at once, the order of their checks decides which is told.
 */
import type { InstalledExtensionRecord } from "#extensions/installed/contracts.ts";

export const safeModeText = "Ostrel is running in safe mode, which leaves out all extensions.";
export const blockedInstallationText = "Not in safe mode. Restart Ostrel to change extensions.";
export const generalWithheldText = "This extension is held back from loading.";

/** Why a newer version is out that can't be had. */
export const getWithheldUpdateText = ({
  updateWithheld,
  updateNeedingNewerOstrel,
}: InstalledExtensionRecord): string | undefined => {
  // A withheld update goes before one that needs a newer app. With neither, the result is
  // undefined, which callers take as nothing to tell.
  if (updateWithheld) {
    return `${updateWithheld.title}. ${updateWithheld.reason}`;
  }

  return (
    updateNeedingNewerOstrel &&
    `${updateNeedingNewerOstrel.version} is out, but ${updateNeedingNewerOstrel.reason}.`
  );
};

/** The meaning of the update icon of a row. */
export const getUpdateIconText = ({
  version = "",
  availableUpdate,
  pinnedVersion,
}: InstalledExtensionRecord): string => {
  const next = availableUpdate?.version ?? "";

  // Not fitting is told before not being permitted. With version 2.0.0 installed and 1.9.0
  // available to fit, the text says that 2.0.0 does not fit and 1.9.0 does.
  if (availableUpdate?.toFit) {
    return `${version} does not fit this Ostrel; ${next} does`;
  }

  if (availableUpdate?.toPermit) {
    return `Your organization does not allow ${version}; ${next} is the newest it does`;
  }

  // A pinned version doesn't rule out the update; the text only explains why it waits for the
  // user.
  return pinnedVersion
    ? `Update to ${next} available. You have chosen to install explicit version ${version}, so it stays until you update.`
    : `Update to ${next} available`;
};

/** The text of the menu's row that updates. */
export const getUpdateRowText = (record: InstalledExtensionRecord): string => {
  const { version = "", availableUpdate, pinnedVersion } = record;
  const next = availableUpdate?.version ?? "";

  // For a switch of version the icon's text serves here too, with the full stop that it lacks.
  if (availableUpdate?.toFit || availableUpdate?.toPermit) {
    return `${getUpdateIconText(record)}.`;
  }

  return pinnedVersion
    ? `Update to ${next}. You have chosen to install explicit version ${version}, which updating replaces.`
    : `Update to ${next}.`;
};

/**
 * Only a count of 1 takes the singular. Callers ask for it with at least one update, so zero has
 * no wording of its own.
 */
export const getUpdatesText = (count: number): string =>
  `${count === 1 ? "1 extension has" : `${count} extensions have`} an update available. Click to see the installed extensions.`;

/** Kept from loading only by safe mode. */
export const isHeldBackBySafeMode = (
  { status }: InstalledExtensionRecord,
  isSafeMode: boolean,
): boolean => isSafeMode && status === "not-loaded";
