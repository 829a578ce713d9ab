/*
 * Opens the folder of an extension in a terminal of its own, with the AI tool of the user running
 * in it where one is chosen. A request to open first asks for the commands of that tool, then
 * opens the terminal with the folder and these commands as its input. On startup the terminal
 * turns this input into a title, a working directory and a key for reuse, after preparing the
 * folder for the tool. An empty set of commands means a plain shell along the whole way. The
 * toolbar of the same kind of terminal offers to publish the extension.
 */
import { writeAskAiFunctionSkillsInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  getBasenameOfPathInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { resolveForShell } from "#core/container/for-shells.ts";
import { getInjectable2, make, provide } from "#core/container/injectable.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import {
  openExtensionForDevelopmentInjectionToken,
  publishLocalExtensionInjectionToken,
} from "#extensions/local/contracts.ts";
import { ExtensionDirectoryIcon } from "#extensions/package-files/page/contracts.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import {
  getTerminalKind,
  type TerminalTabIconProps,
} from "#terminal/general-terminals/contracts.ts";
import {
  getTerminalInjectableBunch,
  getTerminalToolbarItemInjectable,
} from "#terminal/general-terminals/declaring/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { ShareIcon } from "#ui/components/icons/named-icons.tsx";
import {
  type AiToolCommand,
  getAiCommandForTerminalInjectionToken,
  getResumeAiCommandForTerminalInjectionToken,
  noAiToolKind,
  selectedAiToolKindInjectionToken,
} from "#workspace/ai-tools/contracts.ts";

type Commands = {
  readonly command?: string | undefined;
  readonly resumeCommand?: string | undefined;
};

/**
 * The input of each terminal of this kind. The icon and the publish button read only the path from
 * it.
 */
type DevelopInput = [directoryPath: string, commands: Commands];

/** Tells an AI tool in the folder of an extension what it may ask the application. */
export const startDevelopExtensionConversationInjectable = getInjectable2({
  id: "start-develop-extension-conversation",
  consumptions: [writeAskAiFunctionSkillsInjectionToken],
  instantiate: (di) => () => async (directory: string) => {
    // Does nothing where no writer of skills is registered.
    await di.injectMaybe(writeAskAiFunctionSkillsInjectionToken)()?.({ directory });
  },
});

export const developExtensionTerminalKind = getTerminalKind<DevelopInput>()("develop-extension");

/** The terminal in which an extension is developed. Each folder has one. */
export const developExtensionTerminalBunch = getTerminalInjectableBunch({
  kind: developExtensionTerminalKind,
  startup: {
    consumptions: [getBasenameOfPathInjectionToken],
    instantiate: (di) => () => async (directoryPath, commands) => {
      // Awaited before the startup is returned, so that the tool finds its skills when it starts.
      // A plain shell has no use for them.
      if (commands.command !== undefined) {
        await di.inject(startDevelopExtensionConversationInjectable)()(directoryPath);
      }

      // The key is the folder alone, without the commands, so opening a folder again after
      // choosing another tool still asks for the same terminal. The title for `/home/me/my-tool`
      // is "Edit: my-tool".
      return {
        title: `Edit: ${di.inject(getBasenameOfPathInjectionToken)()(directoryPath)}`,
        workingDirectory: directoryPath,
        ...commands,
        reuseKey: directoryPath,
      };
    },
  },
  TabIcon: ({ input: [directoryPath], $size }: TerminalTabIconProps<DevelopInput>) => (
    <ExtensionDirectoryIcon directoryPath={directoryPath} $size={$size} />
  ),
});

/** Publishes it, while that is possible. */
export const publishFromTerminalInjectable = make(
  "publish-extension-from-terminal",
  (di) => di.injectMany(publishLocalExtensionInjectionToken)[0],
);

export const publishButtonOfTerminalInjectable = getTerminalToolbarItemInjectable<DevelopInput>({
  id: "publish-extension",
  kind: developExtensionTerminalKind,
  orderNumber: 10,
  Component: ({ input: [directoryPath] }) => {
    // Undefined while nobody has registered a way to publish, and then no button is drawn.
    const publish = useInject(publishFromTerminalInjectable);
    // The name handed on is that of the folder, not the one inside `package.json`:
    // `/home/me/my-tool` gives `/home/me/my-tool/package.json` and "my-tool".
    const packageJsonPath = useInject(joinPathsInjectionToken)(directoryPath, "package.json");
    const extensionName = useInject(getBasenameOfPathInjectionToken)(directoryPath);

    return (
      publish && (
        <PlainButton
          Icon={ShareIcon}
          $height="xxl"
          $onClick={() =>
            void publish({ packageJsonPath, extensionName, uiOrigin: "develop-extension-tab" })
          }
        >
          Publish
        </PlainButton>
      )
    );
  },
});

export const openDevelopExtensionTerminalInjectable = make(
  "open-develop-extension-terminal",
  (di) => di.inject(developExtensionTerminalBunch.openTerminal),
);

/** The commands of the tool that the user has chosen. He gets a shell where he has chosen none. */
export const developmentCommandsInjectable = make("extension-development-commands", (di) => {
  // Only the observable is taken here. Its value is read when a command is built, so a changed
  // shell counts from the next opening on.
  const shell = di.inject(userShellInjectionToken);

  return async (dir: string): Promise<Commands> => {
    // Asked on each call, so that a new choice of tool needs no restart.
    const kind = (await di.inject(selectedAiToolKindInjectionToken)).get();

    // Having never chosen and having chosen no tool are two different values with the same result.
    if (kind === undefined || kind === noAiToolKind) {
      return {};
    }

    // Serves both the starting and the resuming command, as their tokens have the same shape. A
    // tool can register several variants, from which the one for the family of the user's shell is
    // taken. With no variant the shell is not looked at, and the result is undefined.
    const build = async (token: typeof getAiCommandForTerminalInjectionToken) => {
      const cells = di.injectMany(token.for(kind));
      const command: AiToolCommand | undefined =
        cells.length > 0
          ? resolveForShell(cells, shellFamilyOf(detectShellType(shell.get())))
          : undefined;

      // An empty command counts as none, so that the startup above and the fallback below need to
      // test for undefined only.
      return (await command?.({ dir })) || undefined;
    };
    const command = await build(getAiCommandForTerminalInjectionToken);

    // A tool that cannot resume a conversation is started anew with its ordinary command.
    return {
      command,
      resumeCommand: (await build(getResumeAiCommandForTerminalInjectionToken)) ?? command,
    };
  };
});

export const openExtensionForDevelopmentInjectable = provide(
  openExtensionForDevelopmentInjectionToken,
  (di) => {
    const open = di.inject(openDevelopExtensionTerminalInjectable);

    // The commands are built anew for each opening and have to be there first, since they are part
    // of the terminal's input. If building them fails, no terminal is opened and the caller gets
    // the error.
    return async ({ extensionDir }) =>
      open(extensionDir, await di.inject(developmentCommandsInjectable)(extensionDir));
  },
);
