/*
 * Keeps what is typed in a dock tab, so that it outlives the page. Typed text goes into a box of
 * this window at once, and after a pause `keep` writes it to one of two places: the session texts
 * for a secret, the persisted state for the rest. Open drafts are registered in a shared set,
 * through which an unload can have them kept early and a forgotten tab can stop them from being
 * kept.
 */
import { debounce } from "es-toolkit";
import { computed, observable, runInAction, when } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import {
  keepSessionText,
  readSessionText,
  takeSessionTexts,
} from "#core/utilities/page/session-texts.ts";
import {
  type DockTabProps,
  getDockViewTabLifespanPersistedInjectionToken,
  getDraftInjectionToken,
} from "../contracts.ts";

/** How long a pause in typing is, in milliseconds. */
const pause = 500;

export const beginningOfKeysOfSecrets = "draft ";

/** Begins so for all drafts of a tab. */
const getKeyOfSecret = ({ dockId, tabId }: DockTabProps, name = "") =>
  `${beginningOfKeysOfSecrets}${JSON.stringify([dockId, tabId])} ${name}`;

/** The tab that a key was made for. */
export const parseKeyOfSecret = (key: string): DockTabProps => {
  // The ids may hold spaces themselves, so the pair ends at the last space: `draft ["a b","t1"]
  // name` gives `["a b","t1"]`. A name must therefore hold no space.
  const [dockId, tabId] = JSON.parse(
    key.slice(beginningOfKeysOfSecrets.length, key.lastIndexOf(" ")),
  );

  return { dockId, tabId };
};

type OpenDraft = { readonly tab: DockTabProps; readonly keep: () => void };

export const openDraftsInjectable = make("open-drafts", () => new Set<OpenDraft>());

export const keepDraftsBeforeUnloadInjectable = getInjectable({
  id: "keep-drafts-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => {
    for (const { keep } of di.inject(openDraftsInjectable)) {
      keep();
    }
  },
});

/** Keeps nothing from then on, though a pause in typing may still be waited for, or a text be loaded. */
export const forgetDraftsInjectable = make(
  "forget-drafts-of-dock-tab",
  (di) => (tab: DockTabProps) => {
    const openDrafts = di.inject(openDraftsInjectable);

    for (const draft of openDrafts) {
      if (draft.tab.dockId === tab.dockId && draft.tab.tabId === tab.tabId) {
        openDrafts.delete(draft);
      }
    }

    takeSessionTexts(getKeyOfSecret(tab));
  },
);

export const getDraftInjectable = provide(getDraftInjectionToken, (di) => {
  const getPersisted = di.inject(getDockViewTabLifespanPersistedInjectionToken);
  const openDrafts = di.inject(openDraftsInjectable);

  return (tab, name, isSecret) => {
    const persisted = getPersisted(
      tab,
      name,
      observable.box<string | undefined>(undefined, { deep: false }),
    );
    // What this window has set, which may be nothing.
    const secret = readSessionText(getKeyOfSecret(tab, name));
    // The wrapper tells two cases apart: undefined means that nothing was set here and the
    // persisted text shows, while `{ text: undefined }` means that the text was set to nothing,
    // which hides the persisted one.
    const own = observable.box<{ readonly text: string | undefined } | undefined>(
      secret === undefined ? undefined : { text: secret },
      { deep: false },
    );

    const keep = () => {
      const set = own.get();

      // A forgotten draft has left the set, so a late call must not write its text back.
      if (!set || !openDrafts.has(draft)) {
        return;
      }

      const { text } = set;
      const hasSecret = text !== undefined && isSecret(text);
      // The place that is not chosen is given undefined, so a text that turns into a secret also
      // leaves the persisted state.
      keepSessionText(getKeyOfSecret(tab, name), hasSecret ? text : undefined);
      runInAction(() => persisted.reactive.current()?.set(hasSecret ? undefined : text));
    };
    // With texts set at 0 and 300 ms, this fires once, at 800 ms, and `keep` then reads the newest
    // text.
    const keepAfterPause = debounce(() => void persisted.promise().then(keep), pause);
    const draft = { tab, keep };
    openDrafts.add(draft);

    return {
      text: computed(() => {
        const set = own.get();

        return set ? set.text : persisted.reactive.current()?.get();
      }),
      isLoaded: persisted.isInitialized,
      untilLoaded: () => when(() => persisted.isInitialized.get()),
      set: (text) => {
        runInAction(() => own.set({ text }));
        keepAfterPause();
      },
    };
  };
});
