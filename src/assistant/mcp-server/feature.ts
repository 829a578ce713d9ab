import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as settings from "./settings.ts";

/** Whether the user lets his AI tools use the application, in all processes. */
export const mcpServerFeature = getFeature({
  id: "mcp-server",
  register: (di) => registerInjectablesFromModules(di, [settings]),
  dependencies: [persistedStateFeature],
});
