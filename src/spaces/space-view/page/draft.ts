import { observable, runInAction } from "mobx";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import type { Di } from "#core/container/di.ts";

/** What the signed-in user is writing. Whoever signs in after him in the same window begins anew. */
export const createDraftOfUser = <Draft extends object>(di: Pick<Di, "inject">, empty: Draft) => {
  const userId = di.inject(ostrelIdUserIdInjectionToken);
  const written = observable.box({ by: userId.get(), draft: empty }, { deep: false });

  const get = (): Draft => {
    const { by, draft } = written.get();

    return by === userId.get() ? draft : empty;
  };

  const replace = (draft: Draft) => runInAction(() => written.set({ by: userId.get(), draft }));

  return {
    get,
    set: (change: Partial<Draft>) => replace({ ...get(), ...change }),
    forget: () => replace(empty),
  };
};
