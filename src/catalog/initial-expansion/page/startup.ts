/*
 * Hooks the first expansion of the navigator's folders to the moment after the application has
 * loaded, in the application window only.
 */
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { expandInitialNavigatorFoldersInjectable } from "./expand-folders.ts";
import { withOnceAcrossRestartsInjectable } from "./once-across-restarts.ts";

export const expandInitialNavigatorFoldersOnStartupInjectable = getInjectable({
  id: "expand-initial-navigator-folders-on-startup",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  // The name given to the guard is what gets stored, so another name would make the work run
  // again. It is stored before the work starts, so an interrupted expansion isn't repeated.
  instantiate: (di) => ({
    // The start does not wait for folders that may never be there.
    run: di.inject(withOrphanPromiseForInjectionToken)("expand-initial-navigator-folders")(
      di.inject(withOnceAcrossRestartsInjectable)(
        di.inject(expandInitialNavigatorFoldersInjectable),
        "expand-initial-navigator-folders",
      ),
    ),
  }),
});
