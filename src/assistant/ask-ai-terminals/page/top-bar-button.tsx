/*
 * Puts a button into the top bar that asks the AI tool about the active cluster, with a menu of
 * the tools beside it. One computed works out what stands in the way, if anything, and both the
 * button and a line in the menu follow it. With an obstacle, the button shows the advice and opens
 * the menu instead of a conversation. The icon, name and label of the tool in effect are provided
 * as components of their own, which the button uses too.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { openOrvexLlmTerminalInjectionToken } from "#core/ai-chat/contracts.ts";
import { useInject, useInject2 } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { activeClusterEntityForSelectedTabInjectionToken } from "#resources/tabs/contracts.ts";
import {
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { ArrowDropDownIcon } from "#ui/components/icons/named-icons.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import {
  aiToolDetectionInjectionToken,
  aiToolInjectionToken,
  aiToolTopBarMenuKind,
  aiToolTopBarMenuOrderNumbers,
  customAiToolKind,
  effectiveAiToolIconInjectionToken,
  effectiveAiToolKindInjectionToken,
  effectiveAiToolNameInjectionToken,
  noAiToolKind,
} from "#workspace/ai-tools/contracts.ts";
import { getTopBarItemInjectableBunch } from "#workspace/top-bar/contracts.ts";
import { AskAiToolLabel, EffectiveAiToolIcon, EffectiveAiToolName } from "../contracts.ts";

export const effectiveAiToolIconComponentInjectable = getInjectable({
  id: "effective-ai-tool-icon-component",
  injectionToken: EffectiveAiToolIcon,
  instantiate: () =>
    observer((props) => {
      // The cell holds a component, not an element. Reading it under the observer has the icon
      // change when another tool takes effect.
      const Icon = useInject(effectiveAiToolIconInjectionToken).get();

      return <Icon {...props} />;
    }),
});

export const effectiveAiToolNameComponentInjectable = getInjectable({
  id: "effective-ai-tool-name-component",
  injectionToken: EffectiveAiToolName,
  instantiate: () =>
    observer(() => {
      const Name = useInject(effectiveAiToolNameInjectionToken).get();

      // A tool without a name to show leaves the general word, so that the label reads "Ask AI".
      return Name ? <Name /> : "AI";
    }),
});

export const askAiToolLabelInjectable = getInjectable({
  id: "ask-ai-tool-label",
  injectionToken: AskAiToolLabel,
  // Needs no observer, as it reads no cell itself; the name inside follows changes on its own.
  instantiate: () => () => (
    <>
      Ask <EffectiveAiToolName />
    </>
  ),
});

/** Why no conversation can begin now, in few words and in what the user can do about it. */
export const obstacleToAskAiInjectable = make("obstacle-to-ask-ai", async (di) => {
  // The kind has to be awaited, and that must happen before the computed is made, which cannot
  // wait. Those who inject this therefore get a promise of the computed.
  const kind = await di.inject(effectiveAiToolKindInjectionToken);
  const cluster = di.inject(activeClusterEntityForSelectedTabInjectionToken);

  return computed(() => {
    // The tool is looked at before the cluster: a user who has neither a tool nor an open cluster
    // is told about the tool first.
    if (kind.get() === noAiToolKind) {
      // The custom kind does not count as an installed tool. Detection is read within the
      // computed, so the advice turns from installing to choosing when a tool is found. With one
      // tool "installed" and another not, the user is told to choose.
      const isAnyInstalled = di
        .injectMany(aiToolInjectionToken)
        .some(
          (tool) =>
            tool !== customAiToolKind &&
            di.inject(aiToolDetectionInjectionToken, tool).get() === "installed",
        );

      return isAnyInstalled
        ? { name: "No AI tool chosen", advice: "Choose the AI tool that you want to ask." }
        : { name: "No AI tool installed", advice: "Install one of these AI tools to ask it." };
    }

    // The name is left undefined on purpose of the button: it then has no label of its own and
    // goes on showing the tool's name. The two obstacles above have a name, which becomes the
    // label while the visible text goes away.
    return cluster.get()
      ? undefined
      : { name: undefined, advice: "Open a page of a cluster to ask about it." };
  });
});

const AskAiButton = observer(() => {
  const obstacle = useInject(obstacleToAskAiInjectable).get();
  const kind = useInject(effectiveAiToolKindInjectionToken).get();
  const cluster = useInject(activeClusterEntityForSelectedTabInjectionToken).get();
  // Gives a function that takes the cluster's id, so the opener is obtained at the click, when the
  // cluster is known, and not while rendering.
  const getOpen = useInject2(openOrvexLlmTerminalInjectionToken);
  const tellTelemetry = useInject(tellTelemetryInjectionToken);

  const ask = async () => {
    const clusterId = cluster?.metadata.id;

    // Without a cluster, nothing is told and nothing opens. The obstacle already keeps the click
    // from getting here then, but the types do not know that.
    if (clusterId !== undefined) {
      tellTelemetry({
        name: "orvex",
        action: "open-from-toolbar",
        userInteraction: true,
        params: { clusterId, aiToolKind: kind },
      });
      await getOpen(clusterId)({ source: "toolbar" });
    }
  };

  // The spread gives the first button either a menu or a click handler, not both. The second
  // button opens the same menu in either case, so tools can be changed even when nothing stands in
  // the way.
  return (
    <Div $flex={{ verticalAlign: "center" }}>
      <Button
        $flex={{ verticalAlign: "center", gap: "xs" }}
        $height="xl"
        $padding={{ horizontal: "xs" }}
        $interactive
        aria-label={obstacle?.name}
        $font={{ size: "s", noWrap: true }}
        {...(obstacle
          ? { $tooltip: obstacle.advice, $dropDownMenu: dropDownMenu(aiToolTopBarMenuKind) }
          : { $tooltip: "Ask about this cluster", $onClick: ask })}
      >
        <EffectiveAiToolIcon $size="m" />
        {obstacle?.name === undefined && (
          <Span>
            <EffectiveAiToolName />
          </Span>
        )}
      </Button>
      <Button
        aria-label="AI tools"
        $tooltip="AI tools"
        $height="xl"
        $interactive
        $flex={{ verticalAlign: "center" }}
        $dropDownMenu={dropDownMenu(aiToolTopBarMenuKind)}
      >
        <ArrowDropDownIcon $size="m" />
      </Button>
    </Div>
  );
});

export const askAiTopBarItem = getTopBarItemInjectableBunch({
  id: "ask-ai-top-bar-item",
  side: "right",
  orderNumber: 50,
  Component: AskAiButton,
});

/**
 * One more than the number of the header, which places the advice directly after it.
 */
export const obstacleInMenu = getDropDownMenuItemInjectableBunch({
  id: "obstacle-to-ask-ai-in-menu",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.aiToolsHeader + 1,
  Component: observer(() => {
    const obstacle = useInject(obstacleToAskAiInjectable).get();

    // Without an obstacle this is undefined, for which React renders nothing.
    return (
      obstacle && (
        <Div $padding={{ horizontal: "s", bottom: "xs" }} $font={{ size: "xs" }}>
          {obstacle.advice}
        </Div>
      )
    );
  }),
});
