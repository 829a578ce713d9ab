/*
 * Fills the menu beside the AI button in the top bar: a header, a row for each tool, a spinner and
 * a link to the preferences. Opening the menu mounts the header, which has the tools looked for
 * again, and the rows follow through the observables of their models. A model combines detection,
 * the effective choice and the custom command for one kind. A click on a row selects its tool only
 * if it is installed and nothing disables it.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useEffect } from "react";
import { orvexLlmCommandTemplateInjectionToken } from "#core/ai-chat/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import {
  closeAllDropDownMenusInjectionToken,
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuKindInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuItemRow,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { CheckIcon, SettingsIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import {
  AiToolSelectionRow,
  aiToolDescriptionInjectionToken,
  aiToolDetectionInjectionToken,
  aiToolIconForKindInjectionToken,
  aiToolInstallationInstructionsInjectionToken,
  aiToolNameInjectionToken,
  aiToolTopBarMenuKind,
  aiToolTopBarMenuOrderNumbers,
  customAiToolKind,
  effectiveAiToolKindInjectionToken,
  externalToolsPreferencePageId,
  refreshAiToolDetectionInjectionToken,
  selectAiToolKindInjectable,
} from "#workspace/ai-tools/contracts.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import { aiToolDetectionsInjectable } from "./detection.ts";

/** The state of a tool in the menu, and how it is selected. */
export const aiToolSelectionModelInjectable = getInjectable({
  id: "ai-tool-selection-model",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Runs once for each kind, so all that show a tool share its model.
  instantiate: (di, kind: string) => {
    const detection = di.inject(aiToolDetectionInjectionToken, kind);
    // There are two layers to unwrap: a promise, and the observable kind that it resolves to.
    // Until the promise resolves `value` holds nothing, so no row is marked as selected.
    const effectiveKind = asyncComputed({
      getValueFromObservedPromise: () => di.inject(effectiveAiToolKindInjectionToken),
    });
    // The custom tool declares no way to look for it and therefore counts as installed. An empty
    // command is what keeps it from being chosen.
    const customCommand = di.inject(orvexLlmCommandTemplateInjectionToken);

    return {
      isInstalled: computed(() => detection.get() === "installed"),
      disabledReason: computed(() =>
        kind === customAiToolKind && customCommand.get() === ""
          ? "Write the command of your own tool in the preferences first"
          : undefined,
      ),
      isSelected: computed(() => effectiveKind.value.get()?.get() === kind),
      isConfigurable: computed(() => kind === customAiToolKind),
      // Tells telemetry first, then waits until the selection is made, so the returned promise
      // settles with the selection.
      select: async () => {
        di.inject(tellTelemetryInjectionToken)({
          name: "orvex",
          action: "select-ai-tool",
          userInteraction: true,
          params: { aiToolKind: kind, uiOrigin: "top-bar-menu" },
        });
        await di.inject(selectAiToolKindInjectable)(kind);
      },
    };
  },
});

const Row = observer(({ aiToolKind: kind }: { readonly aiToolKind: string }) => {
  const model = useInject(aiToolSelectionModelInjectable, kind);
  const Icon = useInject(aiToolIconForKindInjectionToken)(kind);
  const Name = useInject(aiToolNameInjectionToken.for(kind));
  const Description = useInject(aiToolDescriptionInjectionToken.for(kind));
  const InstallationInstructions = useInject(
    aiToolInstallationInstructionsInjectionToken.for(kind),
  );
  const showPreferences = useInject(showPreferencesInjectionToken);
  const closeMenus = useInject(closeAllDropDownMenusInjectionToken);
  const isInstalled = model.isInstalled.get();
  const disabledReason = model.disabledReason.get();
  // Being installed isn't enough. The custom tool without a command is installed but disabled: it
  // can't be chosen, yet its settings button is shown, which is the way to write that command. A
  // tool that isn't installed gets its installation instructions in place of the check mark and
  // the button.
  const canBeChosen = isInstalled && disabledReason === undefined;

  return (
    <DropDownMenuItemRow
      {...forUserAlone}
      Icon={(props) => (
        <Icon
          {...props}
          {...(!isInstalled && { $style: { filter: "grayscale(1)", opacity: 0.5 } })}
        />
      )}
      aria-disabled={!canBeChosen || undefined}
      {...(!canBeChosen && { $color: "textMuted" as const })}
      $tooltip={
        disabledReason ??
        getTooltipProps({ Content: Description, contentProps: { isInstalled }, position: "left" })
      }
      $onClick={() => {
        // `aria-disabled` only describes the row and doesn't hold back clicks in a browser, so the
        // condition is checked here again.
        if (canBeChosen) {
          closeMenus();
          // The menus are closed by now, and nothing waits for the selection.
          void model.select();
        }
      }}
      trailing={
        <Div $flex={{ verticalAlign: "center", gap: "xs" }} $style={{ marginLeft: "auto" }}>
          {!isInstalled && <InstallationInstructions />}
          {isInstalled && model.isSelected.get() && <CheckIcon $size="m" aria-label="Selected" />}
          {isInstalled && model.isConfigurable.get() && (
            <IconButton
              Icon={SettingsIcon}
              iconSize="m"
              label="Settings of this tool"
              $onClick={() => {
                // Closes the menus before the preferences open, at the section where tools are
                // selected.
                closeMenus();
                void showPreferences(externalToolsPreferencePageId, "ai-tool-selector");
              }}
            />
          )}
        </Div>
      }
    >
      <Name />
    </DropDownMenuItemRow>
  );
});

export const aiToolSelectionRowInjectable = getInjectable({
  id: "ai-tool-selection-row",
  injectionToken: AiToolSelectionRow,
  // Returns the component itself, which those who inject the token render with a kind of their
  // own.
  instantiate: () => Row,
});

export const aiToolTopBarMenu = getDropDownMenuKindInjectableBunch({
  id: "ai-tool-top-bar-menu-kind",
  kind: aiToolTopBarMenuKind,
  description: "What the user's AI tools are, beside their button in the top bar",
});

/** Users open the menu once they have installed a tool. */
const Header = () => {
  const refresh = useInject(refreshAiToolDetectionInjectionToken);
  // The braceless arrow would return the promise of `refresh`, and React expects an effect to
  // return nothing or a cleanup function. `void` discards it.
  useEffect(() => void refresh(), [refresh]);

  return (
    <Div
      $padding={{ horizontal: "s", vertical: "xs" }}
      $font={{ size: "xs", bold: true }}
      $color="textMuted"
    >
      AI tool
    </Div>
  );
};

export const aiToolsHeader = getDropDownMenuItemInjectableBunch({
  id: "ai-tools-header",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.aiToolsHeader,
  Component: Header,
});

/**
 * Shows the spinner during the first search only. The detections start as an empty map and keep
 * their latest value during later searches, so once a tool has been looked for, reopening the menu
 * refreshes the rows without a spinner.
 */
export const aiToolDetectionPending = getDropDownMenuItemInjectableBunch({
  id: "ai-tool-detection-pending",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.detectionPending,
  Component: observer(() => {
    // Reads the detections of all tools at once, whereas a row depends on the one of its kind.
    const { value, pending } = useInject(aiToolDetectionsInjectable);

    return (
      pending.get() &&
      value.get().size === 0 && (
        <Div $flex={{ horizontalAlign: "center" }} $padding="s">
          <Spinner $size="m" />
        </Div>
      )
    );
  }),
});

/**
 * Its number lies 900 past the end of the section, which leaves room for other items in between.
 */
export const aiToolPreferencesLink = getDropDownMenuItemInjectableBunch({
  id: "ai-tool-preferences-link",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.sectionEnd + 900,
  Component: () => {
    // Names no section when it opens the page, unlike the settings button of a row.
    const showPreferences = useInject(showPreferencesInjectionToken);

    return (
      <DropDownMenuAction
        Icon={SettingsIcon}
        $onClick={() => showPreferences(externalToolsPreferencePageId)}
      >
        Preferences of AI tools
      </DropDownMenuAction>
    );
  },
});
