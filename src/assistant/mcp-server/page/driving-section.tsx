/*
 * Shows a switch for the default of whether AI tools may drive the application, with a text on
 * what that means. The value and the allowance are read from observable state, so the section
 * redraws when either changes. The switch writes through the injected setter and keeps no state of
 * its own.
 */
import { observer } from "mobx-react";
import {
  aiToolDrivingAllowanceInjectionToken,
  aiToolDrivingEnabledByDefaultInjectionToken,
  drivingSwitchLabel,
  setAiToolDrivingEnabledByDefaultInjectionToken,
  whatDrivingMeans,
} from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { NewBadge } from "#ui/components/indicators/badge.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";

/** Lets the user allow AI tools more than to ask and to show. */
export const AiToolDrivingSection = observer(() => {
  const { allowed } = useInject(aiToolDrivingAllowanceInjectionToken).get();
  const isEnabled = useInject(aiToolDrivingEnabledByDefaultInjectionToken).get();
  // The setter also gets the origin "mcp-server", which tells a change made here from one made
  // elsewhere.
  const setEnabled = useInject(setAiToolDrivingEnabledByDefaultInjectionToken);

  // Without the allowance this yields false, which React renders as nothing. The hooks above run
  // in either case, as their order must not vary between renders.
  return (
    allowed && (
      <Div $flex={{ direction: "vertical", gap: "s" }}>
        <Div $tooltip="The default for every Ask AI conversation. AI tools using the Ostrel MCP server follow it too.">
          <Switch
            aria-label={drivingSwitchLabel}
            checked={isEnabled}
            onChange={(value) => setEnabled(value, "mcp-server")}
          >
            <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
              <Span $font={{ size: "s", bold: "600" }} $color="textHighlight">
                {drivingSwitchLabel}
              </Span>
              <NewBadge />
            </Div>
          </Switch>
        </Div>
        <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
          {whatDrivingMeans} You can change this later under AI Tools in the External Tools
          preferences.
        </P>
      </Div>
    )
  );
});
