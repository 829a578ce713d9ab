/*
 * Joins the user interface of the MCP server: the client configuration, the preference items and
 * the section with its telemetry. The enabled state comes from the shared server feature, and the
 * section only reads and toggles it. The other dependencies supply what the components inject or
 * render, such as copying, expanding and the path of the command-line client.
 */
import { aiToolDrivingPreferencesFeature } from "#assistant/driving/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { useCopyFeature } from "#ui/components/copying/feature.ts";
import { expandableFeature } from "#ui/components/expandable/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import { mcpServerFeature } from "../feature.ts";
import * as clientConfiguration from "./client-configuration.ts";
import * as preferences from "./preferences.tsx";
import * as serverSection from "./server-section.tsx";

/** Where the user opens the application to his MCP clients. */
export const mcpFeature = getFeature({
  id: "mcp",
  // The driving section has no injectable of its own. It comes in through the preferences module,
  // which renders it.
  register: (di) =>
    registerInjectablesFromModules(di, [clientConfiguration, preferences, serverSection]),
  dependencies: [
    aiToolDrivingPreferencesFeature,
    useCopyFeature,
    expandableFeature,
    mcpServerFeature,
    ostrelCliAgnosticFeature,
    preferencesFeature,
    tellingTelemetryFeature,
    varsFeature,
  ],
});
