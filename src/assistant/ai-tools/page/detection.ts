import { computed, when } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { waitForShellEnvironmentInjectionToken } from "#settings/login-shell/contracts.ts";
import { cliExecuteInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  aiToolDetectionInjectionToken,
  aiToolInjectionToken,
  aiToolIsInstalledCliCommandInjectionToken,
  aiToolOrderNumberInjectionToken,
  refreshAiToolDetectionInjectionToken,
} from "#workspace/ai-tools/contracts.ts";

/** The kinds of all tools, in the order in which users see them. */
export const aiToolKindsInjectable = make("ai-tool-kinds", (di) => {
  const kinds = di.inject(computedInjectManyInjectionToken)(aiToolInjectionToken);
  const getOrderNumber = (kind: string) =>
    di.injectMany(aiToolOrderNumberInjectionToken.for(kind))[0] ?? 0;

  return computed(() =>
    kinds.get().toSorted((one, other) => getOrderNumber(one) - getOrderNumber(other)),
  );
});

/** Which of the tools that can be looked for are there. Looked for again when the PATH changes, or on demand. */
export const aiToolDetectionsInjectable = make("ai-tool-detections", (di) => {
  const kinds = di.inject(aiToolKindsInjectable);
  const execute = di.inject(cliExecuteInjectionToken);
  const path = di.inject(environmentVariableInjectionToken2, "PATH");
  const waitForShellEnvironment = di.inject(waitForShellEnvironmentInjectionToken);

  return asyncComputed<ReadonlyMap<string, boolean>>({
    getValueFromObservedPromise: async () => {
      path.get();
      const detectable = kinds
        .get()
        .flatMap((kind) =>
          di
            .injectMany(aiToolIsInstalledCliCommandInjectionToken.for(kind))
            .map((getCommand) => ({ kind, getCommand })),
        );
      // Users have their tools where only their shell finds them. An extension may ask for one at once.
      await waitForShellEnvironment();

      return new Map(
        await Promise.all(
          detectable.map(
            async ({ kind, getCommand }) => [kind, (await execute(getCommand())).isOk] as const,
          ),
        ),
      );
    },
    valueWhenPending: new Map(),
    betweenUpdates: "show-latest-value",
  });
});

/** A tool that can't be looked for counts as installed: the user knows it. */
export const aiToolDetectionInjectable = getInjectable({
  id: "ai-tool-detection",
  injectionToken: aiToolDetectionInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, kind: string) => {
    const { value } = di.inject(aiToolDetectionsInjectable);

    return computed(() => {
      if (di.injectMany(aiToolIsInstalledCliCommandInjectionToken.for(kind)).length === 0) {
        return "installed";
      }

      const isInstalled = value.get().get(kind);

      return isInstalled === undefined ? "unknown" : isInstalled ? "installed" : "not-installed";
    });
  },
});

export const refreshAiToolDetectionInjectable = provide(
  refreshAiToolDetectionInjectionToken,
  (di) => {
    const { invalidate, pending } = di.inject(aiToolDetectionsInjectable);

    return async () => {
      invalidate();
      await when(() => !pending.get());
    };
  },
);
