import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { ForShell } from "#core/container/for-shells.ts";
import {
  getInjectionToken,
  getServiceInjectionToken,
  type InjectionToken,
} from "#core/container/injection-token.ts";
import type { ShellFamily } from "#core/utilities/shells/shells.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";
import type { NamedIcon } from "#ui/components/icons/named-icons.tsx";
import { preferencePageItemInjectionToken } from "#workspace/preferences/contracts.ts";

// The AI tools for the command line that the user may have, and the one that he has chosen

/** The tool whose command the user writes himself. */
export const customAiToolKind = "custom";

/** The choice of no tool. */
export const noAiToolKind = "none";

/** The file and the folder that several tools read. */
export const agentsInstructionsFilename = "AGENTS.md";
export const agentsSkillsDirectoryName = ".agents/skills";

/** Sends a tool that reads another file to the one that holds the instructions. */
export const agentsInstructionsIndirectionContents = `Read \`${agentsInstructionsFilename}\` in this folder first. It has your instructions.\n`;

export type AiToolCommandOptions = {
  readonly prompt?: string | undefined;
  /** The folder that the tool works in. */
  readonly dir?: string | undefined;
  readonly env?: Readonly<Record<string, string>> | undefined;
};

/** Gives a command line. None, or an empty one, says that the tool can't do this. */
export type AiToolCommand = (options: AiToolCommandOptions) => MaybePromise<string | undefined>;

type CommandToken = InjectionToken<ForShell<AiToolCommand>>;

// Each of these by the kind of a tool

export const aiToolInjectionToken = getInjectionToken<string>({ id: "ai-tool" });

export const aiToolOrderNumberInjectionToken = getInjectionToken<number>({
  id: "ai-tool-order-number",
});

/** Starts a tool, on the user's first prompt when there is one. */
export const getAiCommandForTerminalInjectionToken: CommandToken = getInjectionToken({
  id: "get-ai-command-for-terminal",
});

/** The same, but only of tools that build it without a window. */
export const getLaunchAiCommandInjectionToken: CommandToken = getInjectionToken({
  id: "get-launch-ai-command",
});

/** Goes on with the last conversation in the folder, or starts one. */
export const getResumeAiCommandForTerminalInjectionToken: CommandToken = getInjectionToken({
  id: "get-resume-ai-command-for-terminal",
});

export const openToolInExternalTerminalForToolInjectionToken: CommandToken = getInjectionToken({
  id: "open-tool-in-external-terminal-for-tool",
});

/** Answers one prompt, which it reads from its standard input. */
export const getHeadlessAiCommandInjectionToken: CommandToken = getInjectionToken({
  id: "get-headless-ai-command",
});

/** Succeeds where the tool is installed. */
export const aiToolIsInstalledCliCommandInjectionToken = getInjectionToken<() => string>({
  id: "ai-tool-is-installed-cli-command",
});

export const aiToolNameInjectionToken = getInjectionToken<ComponentType>({ id: "ai-tool-name" });

export const aiToolDisplayNameInjectionToken = getInjectionToken<string>({
  id: "ai-tool-display-name",
});

export type AiToolDescription = ComponentType<{ readonly isInstalled: boolean }>;

export const aiToolDescriptionInjectionToken = getInjectionToken<AiToolDescription>({
  id: "ai-tool-description",
});

export const aiToolIconInjectionToken = getInjectionToken<NamedIcon>({ id: "ai-tool-icon" });

/** The settings of the tool, while it is chosen. */
export const aiToolSettingsInjectionToken = getInjectionToken<ComponentType>({
  id: "ai-tool-settings",
});

export const aiToolInstallationInstructionsInjectionToken = getInjectionToken<ComponentType>({
  id: "ai-tool-installation-instructions",
});

export const aiToolInstructionsFilenameInjectionToken = getInjectionToken<string>({
  id: "ai-tool-instructions-filename",
});

export const aiToolSkillsDirectoryInjectionToken = getInjectionToken<string>({
  id: "ai-tool-skills-directory",
});

// Of all tools together

/** The files that are to send their tools to the one with the instructions. */
export const aiToolInstructionsIndirectionFilenamesInjectionToken = getServiceInjectionToken<
  () => readonly string[]
>("ai-tool-instructions-indirection-filenames");

/** The folders in which tools look for skills, relative to the one they work in. */
export const aiToolSkillsDirectoriesInjectionToken = getServiceInjectionToken<
  () => readonly string[]
>("ai-tool-skills-directories");

export type AiToolDetection = "installed" | "not-installed" | "unknown";

/** Whether a tool of a kind was found on the user's machine. */
export const aiToolDetectionInjectionToken = getInjectionToken<
  IComputedValue<AiToolDetection>,
  string
>({ id: "ai-tool-detection" });

/** Looks again, and resolves when it is known what is installed. */
export const refreshAiToolDetectionInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "refresh-ai-tool-detection",
);

export const currentShellFamilyReactiveInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<ShellFamily>>
>("current-shell-family-reactive");

// The user's choice, once it has been read

/** Nothing until he has chosen. */
export const selectedAiToolKindInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<string | undefined>>>("selected-ai-tool-kind");

export const selectAiToolKindInjectable =
  getServiceInjectionToken<(kind: string) => Promise<void>>("select-ai-tool-kind");

/** The kind of the tool that is used. */
export const effectiveAiToolKindInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<string>>>("effective-ai-tool-kind");

export const effectiveAiToolDisplayNameInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<string | undefined>>
>("effective-ai-tool-display-name");

export const effectiveAiToolNameInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<ComponentType | undefined>>>(
    "effective-ai-tool-name",
  );

export const effectiveAiToolIconInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<NamedIcon>>>("effective-ai-tool-icon");

export const aiToolIconForKindInjectionToken =
  getServiceInjectionToken<(kind: string) => NamedIcon>("ai-tool-icon-for-kind");

type SelectedCommand = Promise<IComputedValue<AiToolCommand | undefined>>;

export const selectedAiToolCommandInjectionToken = getServiceInjectionToken<SelectedCommand>(
  "selected-ai-tool-command",
);

export const selectedAiToolLaunchCommandInjectionToken = getServiceInjectionToken<SelectedCommand>(
  "selected-ai-tool-launch-command",
);

export const selectedAiToolHeadlessCommandInjectionToken =
  getServiceInjectionToken<SelectedCommand>("selected-ai-tool-headless-command");

export const selectedAiToolOpenInExternalTerminalCommandInjectionToken =
  getServiceInjectionToken<SelectedCommand>("selected-ai-tool-open-in-external-terminal-command");

/** Whether the tool in use has all that it needs to run. */
export const aiToolIsConfiguredInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<boolean>>>("ai-tool-is-configured");

/** Whether conversations open in a terminal outside the application. */
export const aiToolsOpenExternallyInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<boolean>>
>("ai-tools-open-externally");

export type ExternalTerminalRequest = {
  /** A command line for the user's shell. */
  readonly command: string;
  readonly dir?: string | undefined;
  readonly env?: Readonly<Record<string, string>> | undefined;
  /** The path of the user's shell. */
  readonly shell: string;
  readonly title: string;
};

/** Gives the command line that opens the terminal of the user's choice. The host's own shell runs it. */
export const openInExternalTerminalOfChoiceInjectionToken = getServiceInjectionToken<
  (request: ExternalTerminalRequest) => Promise<string>
>("open-in-external-terminal-of-choice");

/** The page of the preferences about AI tools, and what they may do. Others add blocks to it. */
export const externalToolsPreferencePageId = "external-tools";
export const externalToolsPreferencePageItemToken = preferencePageItemInjectionToken.for(
  externalToolsPreferencePageId,
);

/** The section in which the user writes how his own terminal opens. */
export const externalTerminalCommandSectionId = "external-terminal-command";

/** The menu of the top bar's button for the AI tool. */
export const aiToolTopBarMenuKind = getDropDownMenuKind()("ai-tool-top-bar-menu");

/** Where the rows of tools lie in the menu. What others add comes from `sectionEnd` on. */
export const aiToolTopBarMenuOrderNumbers = {
  aiToolsHeader: 0,
  detectionPending: 10,
  installedAiToolBand: 1000,
  notInstalledAiToolBand: 2000,
  bandWidth: 1000,
  sectionEnd: 3000,
} as const;

/** A tool's row in the menu. */
export const AiToolSelectionRow = getInjectionTokenComponent2<{ readonly aiToolKind: string }>({
  id: "ai-tool-selection-row",
})();

/** The list in which the user chooses his tool. */
export const AiToolSelectorBlock = getInjectionTokenComponent2<{
  readonly showHeading: boolean;
  readonly uiOrigin: string;
}>({ id: "ai-tool-selector-block" })();
