/*
 * Puts together the preference page for external tools: the choice of a tool, whether
 * conversations open outside the app, and the command for the user's own terminal. The last two
 * edit stored settings that load asynchronously, so their blocks have to cope with a setting that
 * isn't there yet. The command's text is kept as a draft while the user types, and reaches the
 * setting on blur.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { useDraft } from "#ui/components/inputs/use-draft.ts";
import { SwitchBoxSetting } from "#ui/components/layout/box-settings.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { Code, P } from "#ui/elements/elements.ts";
import {
  AiToolSelectorBlock,
  effectiveAiToolDisplayNameInjectionToken,
  externalTerminalCommandSectionId,
  externalToolsPreferencePageId,
} from "#workspace/ai-tools/contracts.ts";
import { getPreferencePageInjectableBunch } from "#workspace/preferences/contracts.ts";
import { externalTerminalCommandPlaceholders } from "../external-terminal.ts";
import { externalTerminalCommandInjectable, openingExternallyInjectable } from "./settings.ts";

const Selector = () => <AiToolSelectorBlock showHeading uiOrigin="preferences" />;

const OpeningExternally = observer(() => {
  // Without the loaded setting the block renders nothing, rather than a switch in a position that
  // may be wrong.
  const box = useInject(openingExternallyInjectable).reactive.current();

  return (
    box && (
      <SwitchBoxSetting
        id="ai-tools-open-externally"
        title="Where conversations open"
        label="Open them in a terminal outside Ostrel"
        box={box}
      />
    )
  );
});

const ExternalTerminalCommand = observer(() => {
  const setting = useInject(externalTerminalCommandInjectable).reactive.current();
  // The name may be missing, and the help text below needs something to call the tool.
  const tool = useInject(effectiveAiToolDisplayNameInjectionToken).get() ?? "the AI tool";
  const inputId = useId();
  const { text, setDraft, commit } = useDraft({
    value: setting?.get() ?? "",
    // Trimming turns a text of blanks into an empty one, which `getExternalTerminalCommand` takes
    // as the choice of the system's terminal. Otherwise the blanks would count as a command.
    onCommit: (draft) => runInAction(() => setting?.set(draft.trim())),
  });
  // The example and the help take the placeholders from the object that the command is filled in
  // with. The pattern that finds them in `getExternalTerminalCommand` spells them out once more,
  // so a renamed placeholder has to change there as well.
  const { command, directory, title } = externalTerminalCommandPlaceholders;

  return (
    <Setting
      id={externalTerminalCommandSectionId}
      title="External terminal command"
      inputId={inputId}
    >
      <TextInput
        id={inputId}
        spellCheck={false}
        placeholder={`kitty --title ${title} sh -c ${command}`}
        value={text}
        onChange={({ currentTarget }) => setDraft(currentTarget.value)}
        onBlur={commit}
      />
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        Opens a conversation of {tool} in the terminal of your choice, from the toolbar of its
        terminal in Ostrel.
      </P>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        <Code>{command}</Code> runs {tool}, resuming the conversation. <Code>{directory}</Code> is
        where it runs. <Code>{title}</Code> names the window. All come quoted.
      </P>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        Leave it empty for the terminal of your system.
      </P>
    </Setting>
  );
});

export const externalToolsPreferencePage = getPreferencePageInjectableBunch({
  id: externalToolsPreferencePageId,
  Label: () => "External Tools",
  orderNumber: 55,
  blocks: [
    { id: "ai-tool", orderNumber: 10, Component: Selector },
    { id: "opening-externally", orderNumber: 20, Component: OpeningExternally },
    {
      id: "external-terminal-command",
      orderNumber: 30,
      Component: ExternalTerminalCommand,
      isForUserAlone: true,
    },
  ],
});
