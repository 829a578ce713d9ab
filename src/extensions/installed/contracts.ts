import { computed, type IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

// What is installed, wherever it comes from

/** Whether an extension runs, or why it doesn't. */
export type InstalledExtensionStatus =
  /** Installed into the window and running. */
  | "enabled"
  /** Turned off by the user. */
  | "disabled"
  /** Kept from loading: `withheldBecause` tells why. With `setDisabled`, it may try again. */
  | "withheld"
  /** On disk, but not loaded in this window. */
  | "not-loaded"
  /** On its way to the disk. */
  | "installing"
  | "failed"
  /** Its `package.json` can't be read. */
  | "corrupted"
  /** It needs what this application doesn't offer. */
  | "incompatible";

export type ExtensionOrigin = "Local" | "Public";

/** An installed extension, with all that can be done about it: an action that is absent can't be. */
export type InstalledExtensionRecord = {
  /** `local:<path of package.json>` or `public:<name>`. */
  readonly id: string;
  readonly name: string;
  /** What users are shown where the name is not enough: other extensions of this origin have the same. */
  readonly title?: string | undefined;
  readonly version?: string | undefined;
  readonly description?: string | undefined;
  readonly author?: string | undefined;
  readonly authorEmail?: string | undefined;
  readonly repositoryUrl?: string | undefined;
  readonly origin: ExtensionOrigin;
  readonly status: InstalledExtensionStatus;
  readonly errorMessage?: string | undefined;
  readonly withheldBecause?: string | undefined;
  /** What is being done to it, in a few words. */
  readonly activity?: string | undefined;
  readonly directoryPath?: string | undefined;
  readonly setDisabled?:
    | ((disabled: boolean, uiOrigin: string, options?: { readonly byOstrel: boolean }) => unknown)
    | undefined;
  readonly uninstall?: ((uiOrigin: string) => unknown) | undefined;
  readonly removalBlockedBecause?: string | undefined;
  readonly openDetails: (uiOrigin: string) => unknown;
  readonly openForDevelopment?: ((uiOrigin: string) => unknown) | undefined;
  readonly availableUpdate?:
    | {
        readonly version: string;
        /** The installed version doesn't fit this application, and this one does. */
        readonly toFit: boolean;
        /** The organisation doesn't allow the installed version, and this one it does. */
        readonly toPermit: boolean;
      }
    | undefined;
  /** The user chose this very version. */
  readonly pinnedVersion?: boolean | undefined;
  readonly updateNeedingNewerOstrel?:
    | { readonly version: string; readonly reason: string }
    | undefined;
  readonly updateWithheld?:
    | { readonly title: string; readonly reason: string; readonly version: string }
    | undefined;
  readonly publish?: ((uiOrigin: string) => unknown) | undefined;
  readonly publishBlockedBecause?: (() => Promise<string | undefined>) | undefined;
  /** The user's organisation pushes it. */
  readonly pushed?: boolean | undefined;
  /** What its pictures are loaded from. */
  readonly imageSource?: ExtensionImageSource | undefined;
  readonly totalDownloads?: number | undefined;
  readonly license?: string | undefined;
  readonly npmPage?: string | undefined;
};

/** One contribution for each origin. */
export const installedExtensionRecordsInjectionToken = getInjectionToken2<
  () => Promise<IComputedValue<readonly InstalledExtensionRecord[]>>
>({ id: "installed-extension-records", cardinality: "zero-or-many" })();

/** The records of all origins, by their names. */
export const combineInstalledExtensionRecords = async (
  contributions: readonly Promise<IComputedValue<readonly InstalledExtensionRecord[]>>[],
): Promise<IComputedValue<readonly InstalledExtensionRecord[]>> => {
  const lists = await Promise.all(contributions);

  return computed(() =>
    lists
      .flatMap((list) => list.get())
      .sort(
        (left, right) =>
          left.name.localeCompare(right.name) || left.origin.localeCompare(right.origin),
      ),
  );
};

const turnedOnStatuses: readonly InstalledExtensionStatus[] = [
  "enabled",
  "corrupted",
  "incompatible",
];

export const isTurnedOn = ({ status }: Pick<InstalledExtensionRecord, "status">): boolean =>
  turnedOnStatuses.includes(status);

/** The extension of the same name that runs from the other origin. */
export const turnedOnTwinOf = (
  records: readonly InstalledExtensionRecord[],
  name: string,
  origin: ExtensionOrigin,
): InstalledExtensionRecord | undefined =>
  records.find((record) => record.name === name && record.origin !== origin && isTurnedOn(record));

/** The menu of an installed extension's card. */
export const installedExtensionMenuKind = getDropDownMenuKind<{
  readonly record: InstalledExtensionRecord;
  readonly uiOrigin: string;
}>()("installed-extension-menu");

export type ExtensionImageSource =
  { readonly directoryPath: string } | { readonly name: string; readonly version: string };

/** Gives the address of an image, unless the extension has none. */
export const loadExtensionImageInjectionToken = getInjectionToken2<
  () => (source: ExtensionImageSource, kind: "icon" | "banner") => Promise<string | undefined>
>({ id: "load-extension-image", cardinality: "zero-or-one" })();

/** Gives the address of a person's picture. */
export const loadPersonAvatarInjectionToken = getInjectionToken2<
  () => (person: { readonly name?: string; readonly email?: string }) => Promise<string | undefined>
>({ id: "load-person-avatar", cardinality: "zero-or-one" })();

/** Updates the application itself, where an extension needs a newer one. */
export const ostrelUpdateInjectionToken = getInjectionToken2<() => (uiOrigin: string) => unknown>({
  id: "ostrel-update",
  cardinality: "zero-or-one",
})();
