/*
 * Places the MCP server section in two spots of the preferences: on the page for external tools
 * and among the AI integrations. Both render the same component on the same setting, so a change
 * in one shows in the other. They differ in the origin they pass on for telemetry.
 */
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { SectionGroup } from "#ui/components/layout/sections.tsx";
import { externalToolsPreferencePageItemToken } from "#workspace/ai-tools/contracts.ts";
import {
  aiIntegrationsSectionId,
  integrationPreferencesItemInjectionToken,
} from "#workspace/integrations/contracts.ts";
import { getPreferencePageItemInjectable } from "#workspace/preferences/contracts.ts";
import { AiToolDrivingSection } from "./driving-section.tsx";
import { McpServerSection } from "./server-section.tsx";

export const mcpServerPreferencesInjectable = getPreferencePageItemInjectable(
  "mcp-server-preferences",
  externalToolsPreferencePageItemToken,
  {
    id: "mcp-server",
    orderNumber: 40,
    Component: () => <McpServerSection uiOrigin="preferences" />,
    isForUserAlone: true,
  },
);

/** The user's own AI tools are something to connect with, too. */
export const aiToolsIntegrationInjectable = getInjectable({
  id: "ai-tools-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "ai-tools",
    parentId: aiIntegrationsSectionId,
    orderNumber: 20,
    // Here the driving switch stands beside the server section, and the props on the group mark
    // both as meant for the user alone. The item above does so by its own flag.
    Component: () => (
      <SectionGroup {...forUserAlone}>
        <McpServerSection uiOrigin="integrations" />
        <AiToolDrivingSection />
      </SectionGroup>
    ),
  }),
});
