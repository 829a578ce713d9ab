import { observable, runInAction } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { make } from "#core/container/injectable.ts";
import { isString } from "#core/utilities/values/guards.ts";
import type { PreferenceDescriptor } from "./get-preference-injectables.ts";

type UpdateChannel = { readonly id: string };

const defaultChannel: UpdateChannel = { id: "latest" };

const state = make("update-channel-preference", () => {
  const value = observable.box(defaultChannel, { deep: false });

  return {
    value,
    /** Selects the default channel when no id is given. */
    setValue: (id?: string) => runInAction(() => value.set(id ? { id } : defaultChannel)),
  };
});

/** Unlike other preferences, it is stored also while it is at its default. */
export const updateChannel = getInjectableBunch({
  state,
  descriptor: make("update-channel-preference-descriptor", (di): PreferenceDescriptor => {
    const { value, setValue } = di.inject(state);

    return {
      fromStorage: (raw) => setValue(isString(raw) ? raw : undefined),
      toStorage: () => value.get().id,
    };
  }),
});
