/*
 * Keeps a stored flag that says whether a cluster was ever connected, and shows a survey to those
 * for whom it is still false when they open the dialog for adding a kubeconfig. One injectable
 * wraps the stored box, a second hands it out once it is loaded, and both the connection hook and
 * the dialog hook wait for that second one. Nothing here sets the flag back to false.
 */
import { observable, runInAction } from "mobx";
import { showSurveyByIdInjectionToken } from "#account/surveys/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { onClusterConnectedInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { onOpenAddKubeconfigDialogInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

/**
 * False is what the flag starts with. The box holds a plain boolean, so there is nothing for deep
 * observation to do.
 */
export const anyClusterConnectedPersistedStateInjectable = make(
  "any-cluster-connected-persisted-state",
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["cluster-onboarding-help", "any-cluster-connected"],
      observable.box(false, { deep: false }),
    ),
);

/** Whether a cluster was ever connected. */
export const anyClusterConnectedStateInjectable = make("any-cluster-connected-state", (di) =>
  di.inject(anyClusterConnectedPersistedStateInjectable).promise(),
);

export const trackAnyClusterConnectedInjectable = getInjectable({
  id: "track-any-cluster-connected",
  injectionToken: onClusterConnectedInjectionToken,
  // The hook exists only once the stored box has arrived, so its callback can set the flag without
  // waiting.
  instantiate: async (di) => {
    const anyClusterConnected = await di.inject(anyClusterConnectedStateInjectable);

    // MobX wants observed state changed inside an action. Setting true again on later connections
    // changes nothing.
    return () => runInAction(() => anyClusterConnected.set(true));
  },
});

const surveyAboutFirstCluster = "4de2f320-9f8d-11f0-8732-a14189e7aba8";

export const showFirstClusterAdditionModalInjectable = getInjectable({
  id: "show-first-cluster-addition-modal",
  injectionToken: onOpenAddKubeconfigDialogInjectionToken,
  instantiate: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("ask-about-first-cluster")(async () => {
      const anyClusterConnected = await di.inject(anyClusterConnectedStateInjectable);

      // Read when the dialog opens and not at set-up, so a cluster connected earlier in the same
      // session already keeps the survey away.
      if (!asNonReactive(anyClusterConnected)) {
        (await di.inject(showSurveyByIdInjectionToken))(surveyAboutFirstCluster);
      }
    }),
});
