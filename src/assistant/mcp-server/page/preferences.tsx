import {
  getPreferencePageItemInjectable,
  preferencePageItemInjectionToken,
} from "#workspace/preferences/contracts.ts";
import { McpServerSection } from "./server-section.tsx";

export const mcpServerPreferencesInjectable = getPreferencePageItemInjectable(
  "mcp-server-preferences",
  preferencePageItemInjectionToken.for("external-tools"),
  {
    id: "mcp-server",
    orderNumber: 40,
    Component: () => <McpServerSection uiOrigin="preferences" />,
  },
);
