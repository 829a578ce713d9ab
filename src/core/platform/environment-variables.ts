/*
 * Keeps the environment variables in one observable map and offers them as a whole, one by one,
 * and as replacements for build settings. These ways of reading go through the same access object,
 * so one update reaches them all. The map begins with the initial environment where the container
 * has one, and empty otherwise.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { buildSettings } from "./build-settings.ts";
import {
  buildSettingInjectionToken,
  type EnvironmentVariables,
  environmentVariableAccessInjectionToken,
  environmentVariableInjectionToken2,
  environmentVariablesInjectionToken,
} from "./contracts.ts";

/** The environment that main was started with. Windows are told it once main has loaded. */
export const initialEnvironmentInjectionToken = getInjectionToken2<() => EnvironmentVariables>({
  id: "initial-environment",
  cardinality: "zero-or-one",
})();

export const environmentVariableAccessInjectable = getInjectable2({
  id: "environment-variable-access",
  injectionToken: environmentVariableAccessInjectionToken,
  consumptions: [initialEnvironmentInjectionToken],
  instantiate: (di) => {
    const getInitialEnvironment = di.injectMaybe(initialEnvironmentInjectionToken);

    return () => {
      const variables = observable.map<string, string>(getInitialEnvironment() ?? {});
      // Reads every entry, so a change of any variable gives a new plain record.
      const all = computed((): EnvironmentVariables => Object.fromEntries(variables));

      return {
        // An observable map also tracks keys that it lacks, so a value read as undefined changes
        // once an update adds its variable.
        get: (name) => computed(() => variables.get(name)),
        getAll: () => all,
        // Merging in one action shows watchers all changes at once. It can't remove a variable.
        update: (changed) => runInAction(() => variables.merge(changed)),
      };
    };
  },
});

export const environmentVariablesInjectable = provide(environmentVariablesInjectionToken, (di) =>
  di.inject(environmentVariableAccessInjectionToken).getAll(),
);

export const environmentVariableInjectable2 = getInjectable2({
  id: "environment-variable-2",
  injectionToken: environmentVariableInjectionToken2,
  consumptions: [environmentVariableAccessInjectionToken],
  instantiate: (di) => {
    const getAccess = di.inject(environmentVariableAccessInjectionToken);

    return (name) => getAccess().get(name);
  },
});

export const buildSettingInjectable = getInjectable2({
  id: "build-setting",
  injectionToken: buildSettingInjectionToken,
  consumptions: [environmentVariableAccessInjectionToken],
  instantiate: (di) => {
    const getAccess = di.inject(environmentVariableAccessInjectionToken);

    // Only a missing variable falls back to the manifest: one set to "" gives "", which switches
    // the setting off.
    return (name) => getAccess().get(name).get() ?? buildSettings[name];
  },
});
