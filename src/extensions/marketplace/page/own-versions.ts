import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";

type OwnVersion = Pick<InstalledPublicExtension, "version" | "pinned">;

/** By the names of the extensions: the versions that the user had before his organisation pushed others. */
export const ownVersionsInjectable = make("own-versions-of-public-extensions", (di) =>
  di
    .inject(getPersistedInjectionToken)(
      ["installed-extensions", "own-versions"],
      observable.map<string, OwnVersion>([], { deep: false }),
      isObject,
    )
    .promise(),
);

/** Remembers the version of an extension that the organisation is about to replace, unless that has brought it. */
export const rememberOwnVersionInjectable = make(
  "remember-own-version-of-public-extension",
  (di) =>
    async ({ name, version, pinned, pushed }: InstalledPublicExtension): Promise<void> => {
      const ownVersions = await di.inject(ownVersionsInjectable);

      if (!pushed && !ownVersions.has(name)) {
        runInAction(() => ownVersions.set(name, { version, pinned }));
      }
    },
);
