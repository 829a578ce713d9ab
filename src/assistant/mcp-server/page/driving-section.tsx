import { observer } from "mobx-react";
import {
  aiToolDrivingAllowanceInjectionToken,
  aiToolDrivingEnabledByDefaultInjectionToken,
  setAiToolDrivingEnabledByDefaultInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { NewBadge } from "#ui/components/indicators/badge.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";

const title = "Let AI tools see and drive Ostrel";

/** Lets the user allow AI tools more than to ask and to show. */
export const AiToolDrivingSection = observer(() => {
  const { allowed } = useInject(aiToolDrivingAllowanceInjectionToken).get();
  const isEnabled = useInject(aiToolDrivingEnabledByDefaultInjectionToken).get();
  const setEnabled = useInject(setAiToolDrivingEnabledByDefaultInjectionToken);

  return (
    allowed && (
      <Div $flex={{ direction: "vertical", gap: "s" }}>
        <Div $tooltip="The default for every Ask AI conversation. AI tools using the Ostrel MCP server follow it too.">
          <Switch
            aria-label={title}
            checked={isEnabled}
            onChange={(value) => setEnabled(value, "mcp-server")}
          >
            <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
              <Span $font={{ size: "s", bold: "600" }} $color="textHighlight">
                {title}
              </Span>
              <NewBadge />
            </Div>
          </Switch>
        </Div>
        <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
          An AI tool in an Ask AI conversation, or using the Ostrel MCP server, can see and drive
          Ostrel: take screenshots, read the screen, and click and type. What it sees goes to the AI
          provider behind the tool, with whatever Ostrel shows, names, logs and secrets included.
          You can change this later under AI Tools in the External Tools preferences.
        </P>
      </Div>
    )
  );
});
