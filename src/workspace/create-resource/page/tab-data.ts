/*
 * Keeps the text of each create-resource tab and applies it to the cluster. Two drafts work
 * together: one holds what the editor shows, the other the last text that needs no saving, and a
 * tab has unsaved text when they differ. Starting with a template sets both, typing sets only the
 * first, and a save that succeeds in full brings them level again. The dock's question about
 * unsaved text is answered from the same data.
 */
import { observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { PartialJsonApiData } from "#kube/api/documents.ts";
import { kubectlApplyAllInjectionToken } from "#kube/manifests/contracts.ts";
import {
  dockTabHasUnsavedTextInjectionToken,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDraftInjectionToken,
} from "#workspace/dock/contracts.ts";
import { mayHoldSecret, splitDocuments } from "../documents.ts";

/**
 * The tab, its data and the check for unsaved text are tied together by this one string.
 */
export const createResourceTabType = "create-resource";

/** What kubectl tells holds all of the object, secrets included. */
const describe = (document: string) => {
  // unwrapResult is used without a check because save calls this only for a document that has just
  // been applied.
  const { kind = "", metadata } = unwrapResult(yaml.parse(document)) as PartialJsonApiData;

  // A Pod named web gives "Pod web applied.", so the notification shows no other field of the
  // object.
  return `${kind} ${metadata?.name ?? ""} applied.`;
};

/** The text that the user writes in a tab, and how it comes into the cluster. */
export const createResourceTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "create-resource-tab-data",
  tabType: createResourceTabType,
  instantiate: (di, tab) => {
    // Both drafts get the secret check, since the known text can be a copy of the very text that
    // holds a secret.
    const draft = di.inject(getDraftInjectionToken)(tab, "draft", mayHoldSecret);
    // A template, or what has been applied.
    const known = di.inject(getDraftInjectionToken)(tab, "known", mayHoldSecret);
    const error = observable.box("");

    // An error belongs to the text it was found in, so any change clears it.
    const setText = (text: string) => {
      runInAction(() => error.set(""));
      draft.set(text);
    };

    return {
      draft,
      setText,
      /** Begins with a text that the user has not typed. */
      startWith: (text: string) => {
        // Setting both drafts to the same text is what makes hasUnsavedText answer false until the
        // user edits.
        setText(text);
        known.set(text);
      },
      hasUnsavedText: async () => {
        // Both drafts have to be loaded first, or a text not yet read would look empty and the tab
        // would seem to have nothing to lose.
        await Promise.all([draft.untilLoaded(), known.untilLoaded()]);
        const text = draft.text.get() ?? "";

        // Text of nothing but whitespace never counts as unsaved, even after a template has been
        // deleted by hand.
        return text.trim() !== "" && text !== known.text.get();
      },
      error,
      setError: (text: string) => runInAction(() => error.set(text)),

      /** One after the other, since a namespace comes before what is in it. */
      save: async () => {
        const created: string[] = [];
        // The text is read once, before the first wait. What the user types during the save is not
        // part of it and still counts as unsaved afterwards.
        const text = draft.text.get() ?? "";
        const documents = splitDocuments(text);

        // A document that fails shows its error and the loop goes on, so of three documents the
        // first and third can be applied while the second is not.
        for (const document of documents) {
          const applied = await di.inject(kubectlApplyAllInjectionToken)({
            clusterId: tab.dockId,
            resources: [document],
          });

          if (applied.isOk) {
            created.push(describe(document));
          } else {
            di.inject(showErrorNotificationInjectionToken)(applied.error, {
              clusterId: tab.dockId,
            });
          }
        }

        // With two of three applied the known text stays as it was, so the tab still counts as
        // unsaved and the user can correct the text and save again.
        if (created.length === documents.length) {
          known.set(text);
        }

        // One notification lists all that was applied, a line for each document, and none appears
        // when nothing was.
        if (created.length > 0) {
          di.inject(showSuccessNotificationInjectionToken)(created.join("\n"));
        }
      },
    };
  },
});

export const textToCreateIsUnsavedInjectable = getInjectable({
  id: "text-to-create-is-unsaved",
  injectionToken: dockTabHasUnsavedTextInjectionToken.for(createResourceTabType),
  instantiate: (di) => (tab) => di.inject(createResourceTabData.data, tab).hasUnsavedText(),
});
