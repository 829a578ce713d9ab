/*
 * Shows the user's two switches for driving on the preference page of external tools: whether
 * conversations may drive by default, and whether guides are shown meanwhile. Values and setters
 * are injected separately, so a switch writes through its setter and shows the new state once the
 * injected value has changed. The whole block depends on the allowance, and it is registered as a
 * preference page item at the end.
 */
import { observer } from "mobx-react";
import {
  aiToolDrivingAllowanceInjectionToken,
  aiToolDrivingEnabledByDefaultInjectionToken,
  aiToolDrivingGuidesShownInjectionToken,
  drivingSwitchLabel,
  setAiToolDrivingEnabledByDefaultInjectionToken,
  setAiToolDrivingGuidesShownInjectionToken,
  whatDrivingMeans,
} from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import { externalToolsPreferencePageItemToken } from "#workspace/ai-tools/contracts.ts";
import { getPreferencePageItemInjectable } from "#workspace/preferences/contracts.ts";

/**
 * Each text is its own React key, so the texts of one tooltip have to differ.
 */
const Paragraphs = ({ texts }: { readonly texts: readonly string[] }) => (
  <Div
    $flex={{ direction: "vertical", gap: "s" }}
    $font={{ lineHeight: "normal" }}
    $style={{ maxWidth: 360 }}
  >
    {texts.map((text) => (
      <P key={text}>{text}</P>
    ))}
  </Div>
);

/**
 * Takes one argument for each paragraph and hands them on as the props of the content.
 */
const getTooltip = (...texts: readonly string[]) =>
  getTooltipProps({ Content: Paragraphs, contentProps: { texts } });

const DrivingSettings = observer(() => {
  // Whether driving is allowed at all is separate from the default below. The other hooks run in
  // either case, as React needs the same ones in each render.
  const { allowed } = useInject(aiToolDrivingAllowanceInjectionToken).get();
  const isEnabled = useInject(aiToolDrivingEnabledByDefaultInjectionToken);
  const setEnabled = useInject(setAiToolDrivingEnabledByDefaultInjectionToken);
  const areGuidesShown = useInject(aiToolDrivingGuidesShownInjectionToken);
  const setGuidesShown = useInject(setAiToolDrivingGuidesShownInjectionToken);

  // Without the allowance this is `false`, for which React renders nothing, so neither the heading
  // nor a disabled switch stays behind.
  return (
    allowed && (
      <Setting title="AI Tools">
        <Div
          $tooltip={getTooltip(
            "The default for every Ask AI conversation, extension terminals included. Each has a switch of its own on its toolbar.",
            "AI tools using the Ostrel MCP server follow it too. They have no switch of their own.",
            "What a tool sees goes to the AI provider behind it, with whatever Ostrel shows, names, logs and secrets included.",
          )}
        >
          <Switch checked={isEnabled} onChange={(value) => setEnabled(value, "settings")}>
            {drivingSwitchLabel}
          </Switch>
        </Div>
        <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
          {whatDrivingMeans} Every conversation follows this setting until you switch it on the
          conversation's own toolbar.
        </P>
        <Div
          $margin={{ top: "s" }}
          $tooltip={getTooltip(
            "A pointer that glides to what the tool is about to click, a ring around it, a ripple at the click, and the tool's word of what it does. Off, the tool drives with no pause for you to follow.",
          )}
        >
          <Switch checked={areGuidesShown} onChange={setGuidesShown}>
            Show guides while an AI tool drives
          </Switch>
        </Div>
      </Setting>
    )
  );
});

/**
 * The block is marked as being for the user alone, as the pill is with `forUserAlone`, because its
 * switches decide what tools may do.
 */
export const aiToolDrivingBlockInjectable = getPreferencePageItemInjectable(
  "ai-tool-driving-block",
  externalToolsPreferencePageItemToken,
  {
    id: "ai-tool-driving-block",
    orderNumber: 10,
    Component: DrivingSettings,
    isForUserAlone: true,
  },
);
