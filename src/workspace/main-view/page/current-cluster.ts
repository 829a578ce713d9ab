/*
 * Holds the id of the cluster the user is at, and brings it in line with the tab in front. A
 * reaction and a pointer listener share one `follow`, which copies the cluster of the active tab
 * into the box. Whoever else injects the box can set it too, and that value stays until one of the
 * two runs again.
 */
import { observable, reaction, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  activeTabClusterIdReactiveInjectionToken,
  currentClusterIdInjectionToken,
  selectedTabIdForSiblingsReactiveInjectionToken,
} from "../contracts.ts";

export const currentClusterIdInjectable = provide(currentClusterIdInjectionToken, () =>
  observable.box<string | undefined>(undefined, { deep: false }),
);

/** Whoever selects a tab, or clicks into its view, is at its cluster from then on. */
export const followTabInFrontBunch = getInstantInjectableBunch({
  id: "follow-cluster-of-tab-in-front",
  windows: ["application"],
  run: {
    consumptions: [
      activeTabClusterIdReactiveInjectionToken,
      currentClusterIdInjectionToken,
      selectedTabIdForSiblingsReactiveInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const current = di.inject(currentClusterIdInjectionToken)();
      const ofTab = di.inject(activeTabClusterIdReactiveInjectionToken)();
      const selectedTabId = di.inject(selectedTabIdForSiblingsReactiveInjectionToken)();

      // A tab of no cluster, such as the preferences, leaves the user where he was.
      const follow = () => runInAction(() => current.set(ofTab.get() ?? current.get()));
      // A click into the tab that is already selected changes nothing the reaction watches, so
      // only this listener can bring its cluster back.
      const followClick = ({ target }: PointerEvent) =>
        (target as Element).closest("[data-tab-group-test]") && follow();

      // The selected id is watched as well, so that a switch between two tabs of one cluster also
      // counts.
      const stop = reaction(() => [selectedTabId.get(), ofTab.get()], follow, {
        fireImmediately: true,
      });
      // Capturing on the document comes before handlers further down, which could stop the event.
      // Removal needs the same flag.
      document.addEventListener("pointerdown", followClick, { capture: true });

      return () => {
        stop();
        document.removeEventListener("pointerdown", followClick, { capture: true });
      };
    },
  },
});
