/*
 * Holds the state of each edit tab: its input, its drafts and the model that loads and saves the
 * object. On creation it starts loading in the background, which waits for the input, then the
 * drafts, then the cluster, and repeats until the object is found or known to be gone. The model
 * gets its requests, notifications and draft storage as functions, so it needs no container.
 * Closing the tab aborts a signal that ends the repetition.
 */
import { computed, observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { toExactNumber } from "#core/utilities/parsers/json.ts";
import { result } from "#core/utilities/results/result.ts";
import type { JsonApiData } from "#kube/api/documents.ts";
import { parseKubeApi, toPatchHeader } from "#kube/api/paths.ts";
import { nextWatchRetryDelay } from "#kube/api/watch.ts";
import { waitForClusterToBeReadyInjectionToken } from "#kube/clusters/contracts.ts";
import {
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
import {
  dockTabHasUnsavedTextInjectionToken,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDraftInjectionToken,
  getTabInputInjectionToken,
} from "#workspace/dock/contracts.ts";
import { editResourceDockTabType, type ResourceToEdit } from "../contracts.ts";
import { EditResourceModel } from "../model.ts";

/**
 * The core API group has an empty name, so a resource called "secrets" in another group doesn't
 * count. A link that can't be parsed counts as no secret.
 */
const isSecret = (selfLink: string) => {
  const { apiGroup, resource } = parseKubeApi(selfLink) ?? {};

  return apiGroup === "" && resource === "secrets";
};

/** The object that a tab was opened for, and what has become of it there. */
export const editResourceTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "edit-resource-tab-data",
  tabType: editResourceDockTabType,
  instantiate: (di, tab) => {
    const input = di.inject(getTabInputInjectionToken)<ResourceToEdit>(tab);
    const getInput = () => input.reactive.current()?.get();
    // Whether the object is a secret is passed as a function, because the input may not have
    // arrived when the drafts are created.
    const getDraft = (name: string) =>
      di.inject(getDraftInjectionToken)(tab, name, () => isSecret(getInput()?.selfLink ?? ""));
    const draft = getDraft("draft");
    const firstDraft = getDraft("first-draft");
    const typedOver = getDraft("typed-over");
    const ending = new AbortController();
    // The box tracks just which model is there. What changes inside the model is tracked by its
    // own observables.
    const model = observable.box<EditResourceModel | undefined>(undefined, { deep: false });

    const createModel = ({ clusterId, selfLink }: ResourceToEdit) =>
      new EditResourceModel({
        dynamicTabData: computed(() => ({
          draft: draft.text.get(),
          firstDraft: firstDraft.text.get(),
          typedOver: typedOver.text.get(),
        })),
        updateTabData: (changed) => {
          // Asks for the key and not for its value, since undefined is a value to store. For
          // example, { draft: undefined } clears the draft and leaves the other two as they are.
          if ("draft" in changed) {
            draft.set(changed.draft);
          }

          if ("firstDraft" in changed) {
            firstDraft.set(changed.firstDraft);
          }

          if ("typedOver" in changed) {
            typedOver.set(changed.typedOver);
          }
        },
        resourceSelfLink: selfLink,
        requestKubeResource: (path, signal) =>
          di.inject(
            apiKubeGetInjectionToken,
            clusterId,
          )({ path, init: { signal }, reviver: toExactNumber }),
        requestPatchKubeResource: async (path, data) => {
          const patched = await di.inject(
            apiKubePatchInjectionToken,
            clusterId,
          )({
            path,
            data,
            // Otherwise a cluster leaves out what it doesn't know, and tells of success.
            query: [["fieldValidation", "Strict"]],
            init: { headers: { "content-type": toPatchHeader("json") } },
          });

          // Reduces the returned object to its kind and name, with an empty name if the metadata
          // has none.
          return result.map((value: unknown) => {
            const { kind, metadata } = value as JsonApiData;

            return { kind, name: metadata.name ?? "" };
          })(patched);
        },
        // What became of the last try takes the place of what became of the one before.
        showErrorNotification: (message) =>
          di.inject(showErrorNotificationInjectionToken)(message, {
            id: `edit ${tab.tabId}`,
            clusterId,
          }),
        showSuccessNotification: (message) =>
          di.inject(showSuccessNotificationInjectionToken)(message, { id: `edit ${tab.tabId}` }),
        logError: di.inject(logErrorInjectionToken),
      });

    /** Only then is there something to show. A tab may be there before its cluster is connected. */
    const load = async () => {
      const resource = (await input.promise()).get();

      // Without an input there is nothing to load, so the model stays undefined and the tab goes
      // on showing its spinner.
      if (!resource) {
        return;
      }

      // The model reads all three drafts, so they have to be there before its first load.
      // Otherwise text kept from earlier would look as if there were none.
      await Promise.all([draft, firstDraft, typedOver].map((its) => its.untilLoaded()));
      const created = createModel(resource);

      for (let attempt = 0; !ending.signal.aborted; attempt += 1) {
        await di.inject(waitForClusterToBeReadyInjectionToken)(resource.clusterId);
        // False for attempt 0 and true from attempt 1 on, which lets the model tell a repetition
        // from the first try.
        await created.load({ isRepeated: attempt > 0 });
        // Set after the first try even if that found nothing, so the tab can change from the
        // spinner to a message with a way to try again. Later rounds set the same instance, which
        // changes nothing.
        runInAction(() => model.set(created));

        if (created.resource.get() || created.gone.get()) {
          return;
        }

        // The wait depends on the number of tries so far. It gets the signal too, so that closing
        // the tab can reach a pending wait.
        await di.inject(delayInjectionToken)(nextWatchRetryDelay(attempt), ending.signal);
      }
    };

    // Started without being awaited, so the tab's data is available at once while loading goes on.
    di.inject(withOrphanPromiseForInjectionToken)("load-edited-resource")(load)();

    // Before there is a model, the stored draft stands in for its unsaved text.
    const unsavedText = computed(() => (model.get()?.unsavedText ?? draft.text).get());

    const hasUnsavedText = async () => {
      // Waits for the draft but not for the model, so the question can be answered while the
      // cluster is out of reach.
      await draft.untilLoaded();

      return unsavedText.get() !== undefined;
    };

    return {
      input: computed(getInput),
      model,
      unsavedText,
      hasUnsavedText,
      end: () => ending.abort(),
    };
  },
  onClose: ({ end }) => end(),
});

export const editedResourceIsUnsavedInjectable = getInjectable({
  id: "edited-resource-is-unsaved",
  injectionToken: dockTabHasUnsavedTextInjectionToken.for(editResourceDockTabType),
  instantiate: (di) => (tab) => di.inject(editResourceTabData.data, tab).hasUnsavedText(),
});
