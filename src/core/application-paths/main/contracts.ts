/*
 * Decides the base folders during start-up, hands them to the desktop shell, then reads the full
 * set back and resolves one shared promise with it. Whoever injected that promise earlier goes on
 * from there. The order inside the run matters, since later paths are read from what earlier steps
 * have set.
 */
import { beforeElectronIsReadyInjectionToken } from "#core/application/contracts.ts";
import { joinPathsInjectionToken, resolvePathInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  getCommandLineSwitchInjectable,
  getNamedAppPathInjectable,
  getPathToApplicationInjectable,
  setNamedAppPathInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import {
  appNameInjectable,
  directoryForIntegrationTestingInjectable,
} from "#core/platform/contracts.ts";
import { type AppPathsState, namedFolders } from "../state.ts";

/** Lets everybody wait for the paths until they are settled. */
export const appPathsResolversInjectable = make("app-paths-resolvers", () =>
  Promise.withResolvers<AppPathsState>(),
);

/** Settles where the user's data is. What needs it before the desktop shell starts runs after this. */
export const setupAppPathsInjectable = getInjectable({
  id: "setup-app-paths",
  injectionToken: beforeElectronIsReadyInjectionToken,
  instantiate: (di) => {
    const getPath = di.inject(getNamedAppPathInjectable);
    const setPath = di.inject(setNamedAppPathInjectable);

    return {
      run: () => {
        const replacedAppData = di.inject(directoryForIntegrationTestingInjectable);
        const wantedUserData = di.inject(getCommandLineSwitchInjectable)("user-data-dir");

        // This comes first because the user's data is derived from appData below: "/test" here
        // leads to "/test/Ostrel" for an application named Ostrel.
        if (replacedAppData) {
          setPath("appData", replacedAppData);
        }

        setPath(
          "userData",
          wantedUserData
            ? di.inject(resolvePathInjectionToken)(wantedUserData)
            : di.inject(joinPathsInjectionToken)(getPath("appData"), di.inject(appNameInjectable)),
        );

        // The folders are read only after both changes, so the state holds the replaced values. A
        // promise settles once, so resolving it again would change nothing.
        di.inject(appPathsResolversInjectable).resolve({
          ...(Object.fromEntries(
            namedFolders.map((name) => [name, getPath(name)]),
          ) as AppPathsState),
          currentApp: di.inject(getPathToApplicationInjectable)(),
        });
      },
    };
  },
});
