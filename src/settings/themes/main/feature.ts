/*
 * Registers main's part of the themes. The dependencies bring what it relies on: the application's
 * lifecycle to start it, the system's theme state to read, and messaging to reach windows.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as tellSystemTheme from "./tell-system-theme.ts";

/** Tells windows whether the system is dark or light. */
export const themeMainFeature = getFeature({
  id: "theme-main-feature",
  register: (di) => registerInjectablesFromModules(di, [tellSystemTheme]),
  dependencies: [applicationFeature, electronMainFeature, messagingFeature],
});
