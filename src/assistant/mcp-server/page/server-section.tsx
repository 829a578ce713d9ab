/*
 * Renders the switch for the MCP server and, while it is on, the configuration that a client needs
 * to start it. The enabled state is shared and observable, so the section follows changes made
 * anywhere. What the user does here first takes effect and is then reported through one telemetry
 * helper, along with the place where the section is shown. Whether the configuration is unfolded
 * is left to the expandable.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { useCopyInjectionToken } from "#ui/components/copying/contracts.ts";
import { Expandable } from "#ui/components/expandable/expandable.tsx";
import {
  CheckIcon,
  ContentCopyIcon,
  KeyboardArrowDownIcon,
  KeyboardArrowRightIcon,
} from "#ui/components/icons/named-icons.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Button, Code, Div, P, Pre, Span } from "#ui/elements/elements.ts";
import { mcpEnabledStateInjectionToken, toggleMcpEnabledInjectionToken } from "../contracts.ts";
import { mcpClientConfigurationInjectable } from "./client-configuration.ts";

/**
 * The place where the section is shown, such as "preferences" or "integrations". It serves
 * telemetry alone and does not change what is rendered.
 */
type Shown = { readonly uiOrigin: string };

/** Tells the makers what users do in the section. */
export const tellOfMcpSectionInjectable = make(
  "tell-of-mcp-section",
  (di) => (action: string, params: Shown & Readonly<Record<string, unknown>>) =>
    di.inject(tellTelemetryInjectionToken)({
      name: "mcp-server",
      action,
      userInteraction: true,
      params,
    }),
);

/**
 * A component of its own, so that the configuration is asked for only when the unfolded part is
 * rendered.
 */
const ClientConfiguration = observer(({ uiOrigin }: Shown) => {
  // The injectable is made by an async function that gives a computed. Reading it inside the
  // observer redraws the text when the environment of the command-line client changes.
  const configuration = useInject(mcpClientConfigurationInjectable).get();
  const [isCopied, copy] = useInject(useCopyInjectionToken)(() => configuration);
  const tell = useInject(tellOfMcpSectionInjectable);
  // A build setting that may be empty, in which case the link to the guide is left out.
  const guide = useInject(buildSettingInjectionToken, "OSTREL_MCP_GUIDE");

  return (
    <Div $flex={{ direction: "vertical", gap: "s" }}>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        Add this configuration to your MCP client. For example, add it to your project's{" "}
        <Code>.mcp.json</Code>. You may need to restart your MCP client for changes to take effect.
      </P>
      <Div
        $border={{ radius: "s", width: "xxs", color: "grey30" }}
        $style={{ position: "relative", padding: "10px 44px 10px 12px" }}
      >
        <Pre
          $textSelectable
          $font={{ size: "xs", lineHeight: "normal" }}
          $style={{ margin: 0, overflowX: "auto" }}
        >
          {configuration}
        </Pre>
        <IconButton
          Icon={isCopied ? CheckIcon : ContentCopyIcon}
          iconSize="m"
          label={isCopied ? "Copied!" : "Copy to clipboard"}
          $style={{ position: "absolute", top: 4, right: 4 }}
          $onClick={() => {
            // The report says only that something was copied and from where. The configuration
            // holds a path and environment values, and it is not sent along.
            copy();
            tell("copy-configuration", { uiOrigin });
          }}
        />
      </Div>
      {guide && (
        <BrowserLink
          to={guide}
          $font={{ size: "xs", underline: true }}
          onLinkOpened={() => tell("open-guide", { uiOrigin })}
        >
          Ostrel MCP getting started guide
        </BrowserLink>
      )}
    </Div>
  );
});

/** Lets the user open the application to his MCP clients, and says how they reach it. */
export const McpServerSection = observer(({ uiOrigin }: Shown) => {
  // The switch shows this shared state and holds no copy, so it moves only when the state itself
  // has changed.
  const isEnabled = useInject(mcpEnabledStateInjectionToken).get();
  const toggle = useInject(toggleMcpEnabledInjectionToken);
  const tell = useInject(tellOfMcpSectionInjectable);

  // The configuration depends on the enabled state because the command that it names is registered
  // only while the server is on. A client set up with it could not start the server otherwise.
  return (
    <Div id="mcp-server" $flex={{ direction: "vertical", gap: "s" }}>
      <Switch
        checked={isEnabled}
        onChange={() => {
          toggle();
          // isEnabled is still the value from this render, even after the toggle, so its opposite
          // is the new state: switching on from false reports enabled as true.
          tell("toggle", { uiOrigin, enabled: !isEnabled });
        }}
      >
        <Span $font={{ size: "s", bold: "600" }} $color="textHighlight">
          Enable Ostrel MCP Server
        </Span>
      </Switch>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        Expose Ostrel capabilities to AI agents and tools via the Model Context Protocol (MCP).
        Works with Claude Code, Cursor, GitHub Copilot, and other MCP-compatible clients.
      </P>
      {isEnabled && (
        <Expandable
          storageKey="mcp-client-configuration"
          Trigger={({ isExpanded, toggle: toggleExpanded }) => (
            <Button
              aria-expanded={isExpanded}
              $flex={{ verticalAlign: "center", gap: "xs" }}
              $font={{ size: "s" }}
              $onClick={() => {
                toggleExpanded();
                // As with the switch, isExpanded is the value before the click. Unfolding a closed
                // part therefore reports expanded as true.
                tell("toggle-configuration", { uiOrigin, expanded: !isExpanded });
              }}
            >
              {isExpanded ? (
                <KeyboardArrowDownIcon $size="m" />
              ) : (
                <KeyboardArrowRightIcon $size="m" />
              )}
              Configure your MCP client
            </Button>
          )}
        >
          {() => <ClientConfiguration uiOrigin={uiOrigin} />}
        </Expandable>
      )}
    </Div>
  );
});
