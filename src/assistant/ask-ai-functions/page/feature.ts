/*
 * Registers the window's side of Ask AI functions with the container. The modules gather the
 * functions that features declare, decide who may use them, and run them on request from main.
 * They also publish those that MCP clients may call, and keep the skill files of running
 * conversations in step with what is offered.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as functions from "./functions.ts";
import * as invokeForAssistant from "./invoke-for-assistant.ts";
import * as offeredToMcp from "./offered-to-mcp.ts";
import * as writeSkills from "./write-skills.ts";

/** Runs functions for AI tools, and tells each tool of those that it is offered. */
export const askAiFunctionsFeature = getFeature({
  id: "ask-ai-functions",
  register: (di) =>
    registerInjectablesFromModules(di, [functions, invokeForAssistant, offeredToMcp, writeSkills]),
  dependencies: [
    aiEngineFeature,
    aiToolsFeature,
    computedChannelFeature,
    loggerFeature,
    messagingFeature,
    utilityFeature,
  ],
});
