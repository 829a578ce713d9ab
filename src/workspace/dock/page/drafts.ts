import { debounce } from "es-toolkit";
import { computed, observable, runInAction, when } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { keepSessionText, readSessionText } from "#core/utilities/page/session-texts.ts";
import {
  getDockViewTabLifespanPersistedInjectionToken,
  getDraftInjectionToken,
} from "../contracts.ts";
import { getKeyOfSecretDraft } from "./docks.ts";

/** How long a pause in typing is, in milliseconds. */
const pause = 500;

/** Keep what was typed since the last pause. */
export const unkeptDraftsInjectable = getInjectable({
  id: "unkept-drafts",
  instantiate: () => new Set<() => void>(),
});

export const keepDraftsBeforeUnloadInjectable = getInjectable({
  id: "keep-drafts-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => {
    for (const keep of di.inject(unkeptDraftsInjectable)) {
      keep();
    }
  },
});

export const getDraftInjectable = getInjectable({
  id: "get-draft",
  injectionToken: getDraftInjectionToken,
  instantiate: (di) => {
    const getPersisted = di.inject(getDockViewTabLifespanPersistedInjectionToken);
    const unkeptDrafts = di.inject(unkeptDraftsInjectable);

    return (tab, name, isSecret) => {
      const persisted = getPersisted(
        tab,
        name,
        observable.box<string | undefined>(undefined, { deep: false }),
      );
      // What this window has set, which may be nothing.
      const keyOfSecret = getKeyOfSecretDraft(tab, name);
      const secret = readSessionText(keyOfSecret);
      const own = observable.box<{ readonly text: string | undefined } | undefined>(
        secret === undefined ? undefined : { text: secret },
        { deep: false },
      );

      const keep = () => {
        const text = own.get()?.text;
        const hasSecret = text !== undefined && isSecret(text);
        unkeptDrafts.delete(keep);
        keepSessionText(keyOfSecret, hasSecret ? text : undefined);
        runInAction(() => persisted.reactive.current()?.set(hasSecret ? undefined : text));
      };
      const keepAfterPause = debounce(() => void persisted.promise().then(keep), pause);

      return {
        text: computed(() => {
          const set = own.get();

          return set ? set.text : persisted.reactive.current()?.get();
        }),
        isLoaded: persisted.isInitialized,
        untilLoaded: () => when(() => persisted.isInitialized.get()),
        set: (text) => {
          runInAction(() => own.set({ text }));
          unkeptDrafts.add(keep);
          keepAfterPause();
        },
      };
    };
  },
});
