import { groupBy } from "es-toolkit";
import { getInjectable } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { dockInjectable } from "./docks.ts";
import { beginningOfKeysOfSecrets, parseKeyOfSecret } from "./drafts.ts";

/** The tabs whose text may hold a secret, and so is on no disk. All others have theirs again after a restart. */
export const unsavedSecretsOfDocksInjectable = getInjectable({
  id: "unsaved-secrets-of-docks",
  injectionToken: unsavedTextsInjectionToken,
  instantiate: (di) => ({
    beginningOfKeys: beginningOfKeysOfSecrets,
    getNames: async (keys) => {
      const tabs = Object.entries(groupBy(keys.map(parseKeyOfSecret), ({ dockId }) => dockId));
      const unsaved = await Promise.all(
        tabs.map(async ([dockId, ofDock]) => {
          const dock = di.inject(dockInjectable, dockId);
          await dock.isLoaded();

          return dock.findUnsaved(ofDock.map(({ tabId }) => tabId));
        }),
      );

      return unsaved.flat().map(({ title }) => title);
    },
  }),
});
