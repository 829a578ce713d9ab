/*
 * Keeps the MCP settings in persisted state, off to begin with, and offers a computed flag to read
 * them and a function to flip them. Both go to the same persisted box, so a flip reaches whoever
 * observes the flag.
 */
import { computed, observable, runInAction } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type McpSettings,
  mcpEnabledPersistedInjectionToken,
  mcpEnabledStateInjectionToken,
  toggleMcpEnabledInjectionToken,
} from "./contracts.ts";

export const mcpEnabledPersistedInjectable = provide(mcpEnabledPersistedInjectionToken, (di) =>
  di.inject(getPersistedInjectionToken)(
    ["mcp", "settings"],
    observable.box<McpSettings>({ enabled: false }, { deep: false }),
  ),
);

export const mcpEnabledStateInjectable = provide(mcpEnabledStateInjectionToken, (di) => {
  const persisted = di.inject(mcpEnabledPersistedInjectionToken);

  // Comparing with true makes a box that is not there, or that holds no settings, read as off.
  return computed(() => persisted.reactive.current()?.get()?.enabled === true);
});

export const toggleMcpEnabledInjectable = provide(toggleMcpEnabledInjectionToken, (di) => {
  const persisted = di.inject(mcpEnabledPersistedInjectionToken);

  return () =>
    runInAction(() => {
      const settings = persisted.reactive.current();
      // The box is shallow, so a change is noticed when a new object is set, not when a field is
      // altered. Without a current box nothing happens.
      settings?.set({ ...settings.get(), enabled: !settings.get()?.enabled });
    });
});
