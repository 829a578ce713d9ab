/*
 * Registers the main side of Ask AI functions with the container. Requests go from here to the
 * application window, which runs the functions and reports back. The same functions are offered as
 * tools to MCP clients, and the skill files and the script that AI tools call them by are written
 * to disk here.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import * as calls from "./calls.ts";
import * as invoke from "./invoke.ts";
import * as mcpTools from "./mcp-tools.ts";
import * as writeSkills from "./write-skills.ts";

/** Lets AI tools outside of the application call functions that its window runs. */
export const askAiFunctionsMainFeature = getFeature({
  id: "ask-ai-functions-main",
  register: (di) => registerInjectablesFromModules(di, [calls, invoke, mcpTools, writeSkills]),
  dependencies: [
    computedChannelFeature,
    fsMainFeature,
    loggerFeature,
    messagingFeature,
    ostrelCliMainFeature,
    utilityFeature,
  ],
});
