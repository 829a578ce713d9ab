import { externalToolsPreferencePageItemToken } from "#workspace/ai-tools/contracts.ts";
import { getPreferencePageItemInjectable } from "#workspace/preferences/contracts.ts";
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
