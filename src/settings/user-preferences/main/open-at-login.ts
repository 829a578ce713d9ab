import { reaction } from "mobx";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { setLoginItemSettingsInjectable } from "#core/desktop-operations/main/contracts.ts";
import { openAtLoginInjectable, userPreferencesPersistentStorageInjectable } from "../contracts.ts";

/** The system may have forgotten since the last start, so it is told again. */
export const setupSyncOpenAtLoginWithOsInjectable = getInjectable({
  id: "setup-sync-open-at-login-with-os",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => {
    const openAtLogin = di.inject(openAtLoginInjectable);
    const setLoginItemSettings = di.inject(setLoginItemSettingsInjectable);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
    const tellSystem = withOrphanPromiseFor("sync-open-at-login-with-os")((isOn: boolean) =>
      setLoginItemSettings({ openAtLogin: isOn, args: ["--hidden"] }),
    );

    return {
      run: async () => {
        const { waitUntilInitialized } = await di.inject(
          userPreferencesPersistentStorageInjectable,
        );

        // For as long as the process lives. What could not be loaded says nothing of what the user wants.
        void waitUntilInitialized.then(() => {
          reaction(() => openAtLogin.get(), tellSystem, { fireImmediately: true });
        });
      },
    };
  },
});
