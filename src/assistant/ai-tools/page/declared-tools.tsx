/*
 * Declares the AI tools that users can choose from, each as a bunch of injectables with its
 * commands for starting, resuming and opening in an external terminal. Most go through `getTool`,
 * which derives all of these from one `launch` function and an executable's name. Codex replaces
 * the derived commands with ones for each platform, since its permission options differ on
 * Windows. The custom tool bypasses `getTool` and builds its commands from a template that the
 * user writes, read anew at each call.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { orvexLlmCommandTemplateInjectionToken } from "#core/ai-chat/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di, Di2 } from "#core/container/di.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { getImageIcon, getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import { TextSetting } from "#ui/components/layout/setting.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  builtBy,
  detectedOnPath,
  inExternalTerminal,
  launchedBy,
  resumingElseLaunching,
  type WriteAiToolCommand,
} from "#workspace/ai-tools/commands/contracts.ts";
import {
  type AiToolCommandOptions,
  agentsInstructionsFilename,
  agentsSkillsDirectoryName,
  customAiToolKind,
  openInExternalTerminalOfChoiceInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import {
  type AiToolDeclaration,
  getAiToolInjectableBunch,
  quotedForEveryShell,
} from "#workspace/ai-tools/declaring/contracts.ts";
import { customAiToolCommandInjectable } from "./settings.ts";

const getInstallLink = (to: string) => () => (
  <BrowserLink to={to} $font={{ size: "xs", underline: true }} $color="textMuted">
    Install
  </BrowserLink>
);

/**
 * Fills in what the tools have in common. The rest of the declaration is spread last, so a tool's
 * own value wins: `CLAUDE.md` replaces the default instructions file, and the commands of Codex
 * replace those derived from `launch`. Without a `headlessCommand` the key is left out altogether,
 * rather than set to undefined.
 */
const getTool = ({
  executable,
  description,
  documentation,
  headlessCommand,
  launch,
  ...declaration
}: Pick<AiToolDeclaration, "kind" | "orderNumber" | "Icon"> &
  Partial<AiToolDeclaration> & {
    readonly name: string;
    readonly executable: string;
    readonly description: string;
    readonly documentation: string;
    readonly headlessCommand?: string;
    /**
     * Must work without a prompt too, as resuming falls back on it.
     */
    readonly launch: WriteAiToolCommand;
  }) =>
  getAiToolInjectableBunch({
    instructionsFilename: agentsInstructionsFilename,
    skillsDirectory: agentsSkillsDirectoryName,
    getCliCommand: launchedBy(launch),
    getResumeCliCommand: resumingElseLaunching(() => `${executable} --continue`, launch),
    getOpenToolInExternalTerminalCliCommand: inExternalTerminal(declaration.name, launch),
    ...(headlessCommand && { getHeadlessCliCommand: builtBy(() => headlessCommand) }),
    InstallationInstructions: getInstallLink(documentation),
    ...detectedOnPath(executable, description),
    ...declaration,
  });

export const claudeTool = getTool({
  kind: "claude",
  name: "Claude Code",
  orderNumber: 10,
  Icon: getImageIcon("claude"),
  executable: "claude",
  description: "The coding assistant by Anthropic",
  documentation: "https://code.claude.com/docs/en/setup",
  instructionsFilename: "CLAUDE.md",
  skillsDirectory: ".claude/skills",
  // With a prompt the text follows as one quoted argument. An empty prompt counts as none, so no
  // empty argument is passed.
  launch: ({ quote, prompt }) => (prompt ? `claude ${quote(prompt)}` : "claude"),
  headlessCommand: "claude --print --output-format text",
});

export const copilotTool = getTool({
  kind: "copilot",
  name: "GitHub Copilot CLI",
  orderNumber: 20,
  Icon: getImageIcon("copilot"),
  executable: "copilot",
  description: "The coding assistant by GitHub",
  documentation: "https://docs.github.com/en/copilot/how-tos/copilot-cli/install-copilot-cli",
  launch: ({ quote, prompt }) => (prompt ? `copilot --interactive ${quote(prompt)}` : "copilot"),
  headlessCommand: "copilot --silent --no-ask-user",
});

export const antigravityTool = getTool({
  kind: "antigravity",
  name: "Antigravity CLI",
  orderNumber: 30,
  Icon: getImageIcon("antigravity"),
  executable: "agy",
  description: "The coding assistant by Google",
  documentation: "https://antigravity.google/docs",
  launch: ({ quote, prompt }) => (prompt ? `agy --prompt-interactive ${quote(prompt)}` : "agy"),
});

/**
 * Short for the base commands of Codex below, to which a prompt or a subcommand is added.
 */
type Write = WriteAiToolCommand;

/** Its sandbox lets it reach our socket only when it is told so. */
const codex: Write = ({ quote, socketPath }) => {
  // For the socket `/tmp/a.sock` this gives `{enabled=true,
  // unix_sockets={"/tmp/a.sock"="allow"}}`, an inline table in TOML, which is how Codex reads the
  // values of `-c`.
  const network = `{enabled=true, unix_sockets={"${socketPath}"="allow"}}`;

  // The first `-c` picks the permissions by name and the second defines them, so `ostrel` must be
  // the same in both. The second is quoted as a whole, because its blanks, braces and double
  // quotes would otherwise be taken apart by the shell.
  return `codex -c default_permissions=ostrel -c ${quote(`permissions.ostrel={extends=":workspace", network=${network}}`)}`;
};

/**
 * Sets the same base and network access through dotted keys, one value each, so nothing in it
 * needs quoting. It ignores its options, and so names no socket.
 */
const codexOnWindows: Write = () =>
  "codex --no-daemon -c default_permissions=ostrel -c permissions.ostrel.extends=:workspace -c permissions.ostrel.network.enabled=true";

/**
 * Calls `getCommand` once for each variant of the base. macOS and Linux share one result, so a
 * command made here must not depend on which of the two it runs on.
 */
const forCodex = <Command,>(getCommand: (base: Write) => Command) => {
  const elsewhere = getCommand(codex);

  return { macos: elsewhere, linux: elsewhere, windows: getCommand(codexOnWindows) };
};

/**
 * Puts the prompt behind the options of the base. A missing or empty prompt is filtered out, which
 * leaves the base without a trailing blank.
 */
const launchCodex =
  (base: Write): Write =>
  (options) =>
    [base(options), options.prompt && options.quote(options.prompt)].filter(Boolean).join(" ");

/**
 * The lone `-` at the end makes Codex read the prompt from its standard input, so the prompt needs
 * no quoting here.
 */
const codexAnswer = "exec --skip-git-repo-check --color never -";

/**
 * The headless command for Windows is written after the spread and so replaces the one from
 * `forCodex`: there it runs as `codex exec` without the permission options, while macOS and Linux
 * keep them.
 */
export const codexTool = getTool({
  kind: "codex",
  name: "Codex CLI",
  orderNumber: 40,
  Icon: getImageIcon("codex"),
  executable: "codex",
  description: "The coding assistant by OpenAI",
  documentation: "https://developers.openai.com/codex/cli",
  launch: launchCodex(codex),
  getCliCommand: forCodex((base) => launchedBy(launchCodex(base))),
  getResumeCliCommand: forCodex((base) =>
    resumingElseLaunching((options) => `${base(options)} resume --last`, base),
  ),
  getOpenToolInExternalTerminalCliCommand: forCodex((base) =>
    inExternalTerminal("Codex CLI", launchCodex(base)),
  ),
  getHeadlessCliCommand: {
    ...forCodex((base) => builtBy((options) => `${base(options)} ${codexAnswer}`)),
    windows: builtBy(() => `codex ${codexAnswer}`),
  },
});

export const openCodeTool = getTool({
  kind: "opencode",
  name: "OpenCode",
  orderNumber: 50,
  Icon: getImageIcon("opencode"),
  executable: "opencode",
  description: "The coding assistant by SST",
  documentation: "https://opencode.ai/docs",
  launch: ({ quote, prompt }) => (prompt ? `opencode --prompt ${quote(prompt)}` : "opencode"),
  headlessCommand: "opencode run",
});

const CustomSettings = observer(() => {
  // Gives nothing until the setting is there. The field is then empty, and committing it changes
  // nothing.
  const command = useInject(customAiToolCommandInjectable).reactive.current();

  return (
    <TextSetting
      title="Command of your own tool"
      placeholder="my-ai-tool --interactive"
      hint="Runs in a terminal for the cluster. A first prompt follows as its last argument."
      value={command?.get()}
      onCommit={(text = "") => runInAction(() => command?.set(text))}
    />
  );
});

/**
 * Serves both starting and resuming, so resuming the custom tool runs the same command again.
 * `quote` comes from `quotedForEveryShell`, which lets one function do for shells that quote
 * differently.
 */
const writeCustomCommand = (quote: (text: string) => string) => ({
  consumptions: [orvexLlmCommandTemplateInjectionToken],
  // May inject just what `consumptions` lists, as the type of `di` says. A further dependency has
  // to be added in both places.
  instantiate:
    (di: Di2<typeof orvexLlmCommandTemplateInjectionToken>) =>
    () =>
    ({ prompt }: AiToolCommandOptions) => {
      const command = di.inject(orvexLlmCommandTemplateInjectionToken)().get();

      // With the template `my-ai-tool --interactive` and the prompt `hi`, the quoted `hi` follows
      // as the last argument. An empty template is returned as it is, even with a prompt, so that
      // the prompt never becomes the command.
      return command && prompt ? `${command} ${quote(prompt)}` : command;
    },
});

/** The tool whose command the user writes. */
export const customTool = getAiToolInjectableBunch({
  kind: customAiToolKind,
  name: "Custom",
  orderNumber: 900,
  Description: () => "Any other tool that runs in a terminal",
  Icon: getMaterialIcon("terminal"),
  Settings: CustomSettings,
  instructionsFilename: agentsInstructionsFilename,
  skillsDirectory: agentsSkillsDirectoryName,
  getCliCommand: quotedForEveryShell(writeCustomCommand),
  getResumeCliCommand: quotedForEveryShell(writeCustomCommand),
  getOpenToolInExternalTerminalCliCommand: quotedForEveryShell(
    (quote) => async (di: Di, options: AiToolCommandOptions) => {
      const command = di.inject(orvexLlmCommandTemplateInjectionToken).get();

      // Without a command no terminal line is built, and the empty text is the answer. The options
      // are spread first, so that the command with its prompt, the user's shell and the title
      // override what they hold.
      return (
        command &&
        di.inject(openInExternalTerminalOfChoiceInjectionToken)({
          ...options,
          command: options.prompt ? `${command} ${quote(options.prompt)}` : command,
          shell: di.inject(userShellInjectionToken).get(),
          title: "AI",
        })
      );
    },
  ),
});
