import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { renderInjectable } from "./render.tsx";
import { pageBeforeWentDownInjectable } from "./window-went-down.ts";

// Tests draw what they look at by themselves.
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(renderInjectable, () => async () => noop),
    getGlobalOverride(pageBeforeWentDownInjectable, () => () => false),
  ],
});
