/*
 * Checks which tool is used when the stored choice is empty, with a real container but faked
 * detection and storage. A choice that was never made falls to the installed tool, whereas one
 * that was lost gives `none`. The fake storage tells the two apart just by whether it calls
 * `restore` before it hands over the state.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken, type Persisted } from "#storage/persisted-state/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  aiToolDetectionInjectionToken,
  effectiveAiToolKindInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { aiToolKindsInjectable } from "./page/detection.ts";
import { effectiveAiToolKindInjectable } from "./page/selection.ts";
import { aiToolChoiceInjectable } from "./page/settings.ts";

it.each([
  { isLost: false, used: "installed-tool" },
  // The user may have chosen to use none.
  { isLost: true, used: "none" },
])("uses $used where the user's choice isn't there, and was lost: $isLost", async (row) => {
  const di = createContainer("window");
  di.register(
    aiToolChoiceInjectable,
    aiToolKindsInjectable,
    effectiveAiToolKindInjectable,
    getInjectable({
      id: "detection",
      injectionToken: aiToolDetectionInjectionToken,
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (_di, _kind: string) => computed(() => "installed" as const),
    }),
    provide(getPersistedInjectionToken, () => (_key, state, _isExpected, restore) => {
      // `restore` gets the very object that is returned, so whatever it writes there is what the
      // selection reads.
      const load = async () => {
        await (row.isLost && restore?.(state));

        return state;
      };

      return { promise: load } as Persisted<typeof state>;
    }),
  );
  // A single kind, which the fake detection calls installed, leaves one candidate.
  substitute(
    di,
    aiToolKindsInjectable,
    computed(() => ["installed-tool"]),
  );

  const kind = await di.inject(effectiveAiToolKindInjectionToken);
  expect(kind.get()).toBe(row.used);
});
