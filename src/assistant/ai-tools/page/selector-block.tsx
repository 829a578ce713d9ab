/*
 * Renders the block in which the user picks an AI tool, sees how many were found and changes the
 * settings of the one in use. Mounting it starts a detection, whose results come back through
 * injected reactive values and not through the call. A click on a row tells telemetry and stores
 * the choice, and the row is marked once the effective kind has followed. The component itself
 * keeps just whether a refresh is running.
 */
import { observer } from "mobx-react";
import { useCallback, useEffect, useState } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { OptionList } from "#ui/components/controls/option-list.tsx";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Button, Div, P, Span } from "#ui/elements/elements.ts";
import {
  AiToolSelectorBlock,
  aiToolDescriptionInjectionToken,
  aiToolDetectionInjectionToken,
  aiToolIconForKindInjectionToken,
  aiToolInstallationInstructionsInjectionToken,
  aiToolNameInjectionToken,
  aiToolSettingsInjectionToken,
  customAiToolKind,
  effectiveAiToolKindInjectionToken,
  noAiToolKind,
  refreshAiToolDetectionInjectionToken,
  selectAiToolKindInjectable,
} from "#workspace/ai-tools/contracts.ts";
import { aiToolDetectionsInjectable, aiToolKindsInjectable } from "./detection.ts";

const BlockIcon = getMaterialIcon("block");

type Choice = { readonly isSelected: boolean; readonly onSelect: () => void };

const ToolRow = observer(({ kind, isSelected, onSelect }: Choice & { readonly kind: string }) => {
  // A kind whose detection is still "unknown" counts as not installed here, so its installation
  // instructions are shown too.
  const isInstalled = useInject(aiToolDetectionInjectionToken, kind).get() === "installed";
  const Icon = useInject(aiToolIconForKindInjectionToken)(kind);
  const Name = useInject(aiToolNameInjectionToken.for(kind));
  const Description = useInject(aiToolDescriptionInjectionToken.for(kind));
  const InstallationInstructions = useInject(
    aiToolInstallationInstructionsInjectionToken.for(kind),
  );

  return (
    <OptionList.Row
      choice={{ selected: isSelected, onSelect }}
      icon={<Icon $size="l" />}
      name={<Name />}
      detail={<Description isInstalled={isInstalled} />}
      trailing={!isInstalled && <InstallationInstructions />}
    />
  );
});

/**
 * Looks up the settings component by kind. It is rendered with the kind as its key, so a change of
 * tool mounts a fresh one and no local state is carried from one tool to another.
 */
const Settings = ({ kind }: { readonly kind: string }) => {
  const SettingsOfTool = useInject(aiToolSettingsInjectionToken.for(kind));

  return <SettingsOfTool />;
};

const Selector = observer(
  ({ showHeading, uiOrigin }: { readonly showHeading: boolean; readonly uiOrigin: string }) => {
    const kinds = useInject(aiToolKindsInjectable).get();
    const detected = useInject(aiToolDetectionsInjectable).value.get();
    // May differ from the stored choice, for example while the user has chosen nothing and the
    // first installed tool is taken.
    const effectiveKind = useInject(effectiveAiToolKindInjectionToken).get();
    const refreshDetection = useInject(refreshAiToolDetectionInjectionToken);
    const showSuccess = useInject(showSuccessNotificationInjectionToken);
    const select = useInject(selectAiToolKindInjectable);
    const tellTelemetry = useInject(tellTelemetryInjectionToken);
    const [isRefreshing, setIsRefreshing] = useState(false);

    // Shared by the effect on mounting and the link. `useCallback` keeps its identity stable,
    // since the effect depends on it and a new function at each render would start detection again
    // and again.
    const refresh = useCallback(async () => {
      setIsRefreshing(true);
      await refreshDetection();
      setIsRefreshing(false);
    }, [refreshDetection]);

    // `void` drops the promise, as React takes what an effect returns for its cleanup function.
    useEffect(() => void refresh(), [refresh]);

    const getChoice = (kind: string): Choice => ({
      isSelected: kind === effectiveKind,
      // Also serves the row for no tool, so picking none is told to telemetry like other picks,
      // with `noAiToolKind` as the kind.
      onSelect: () => {
        tellTelemetry({
          name: "orvex",
          action: "select-ai-tool",
          userInteraction: true,
          params: { aiToolKind: kind, uiOrigin },
        });
        void select(kind);
      },
    });

    // The custom tool is in neither number of the count: with two found of three others, the text
    // says 2 of 3.
    const detectable = kinds.filter((kind) => kind !== customAiToolKind);
    // The first scan has nothing to show yet, so a large spinner replaces the list. Once
    // `detected` has entries, the list stays during a scan, with a small spinner beside the count.
    const isFirstDetection = isRefreshing && detected.size === 0;

    return (
      <SectionBlock id="ai-tool-selector" {...forUserAlone}>
        {showHeading && (
          <>
            <SectionBlock.Title>AI Tool</SectionBlock.Title>
            <P $color="textMuted" $font={{ size: "s", lineHeight: "normal" }}>
              Ask AI runs the AI tool that you have on your computer, with your account, beside the
              cluster it is about.
            </P>
          </>
        )}
        <Div
          $flex={{ horizontalAlign: "right", verticalAlign: "center", gap: "xs" }}
          $font={{ size: "xs" }}
          $color="textMuted"
        >
          {!isFirstDetection && (
            <Span>
              {detectable.filter((kind) => detected.get(kind)).length} of {detectable.length}{" "}
              detected on your system
            </Span>
          )}
          {isRefreshing && !isFirstDetection && <Spinner $size="s" />}
          <Button
            role="link"
            $color="link"
            $font={{ size: "xs", underline: true }}
            $onClick={async () => {
              // Waits for the scan, so the message comes after it; the scan on mounting shows no
              // message.
              await refresh();
              showSuccess("Re-scanned your system for installed AI tools.", {
                id: "ai-tools-refreshed",
              });
            }}
          >
            Refresh
          </Button>
        </Div>
        <OptionList choice={{ label: "AI tool" }}>
          {isFirstDetection ? (
            <Div $flex={{ horizontalAlign: "center" }} $padding="m">
              <Spinner $size="l" />
            </Div>
          ) : (
            [
              ...kinds.map((kind) => <ToolRow key={kind} kind={kind} {...getChoice(kind)} />),
              <OptionList.Row
                key={noAiToolKind}
                choice={{
                  selected: effectiveKind === noAiToolKind,
                  onSelect: getChoice(noAiToolKind).onSelect,
                }}
                icon={<BlockIcon $size="l" />}
                name="No AI tool"
              />,
            ]
          )}
        </OptionList>
        {effectiveKind !== noAiToolKind && <Settings key={effectiveKind} kind={effectiveKind} />}
      </SectionBlock>
    );
  },
);

export const aiToolSelectorBlockInjectable = getInjectable({
  id: "ai-tool-selector-block",
  injectionToken: AiToolSelectorBlock,
  // Gives the component itself; whoever renders it passes `showHeading` and `uiOrigin`.
  instantiate: () => Selector,
});
