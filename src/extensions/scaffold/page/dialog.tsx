/*
 * Asks for the name of a new extension in a modal, has it scaffolded, and opens the result for
 * development. The modal answers with a promise of the new directory, which passes through the
 * opener to whoever asked; undefined means at each stage that there is nothing to open. Two ways
 * lead in: the function behind the token for other features, and the item in the menu for AI
 * tools. Both go through the same dialog and the same developInjectable, and hand on a uiOrigin
 * that telemetry uses to tell them apart.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { getBasenameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { npmIsInstalledInjectionToken } from "#extensions/development/contracts.ts";
import { NpmMissing } from "#extensions/development/page/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  openExtensionForDevelopmentInjectionToken,
  openScaffoldExtensionDialogInjectionToken,
} from "#extensions/local/contracts.ts";
import { noLocalExtensions, notInSafeMode } from "#extensions/local/page/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuSeparator,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  ExpandMoreIcon,
  getMaterialIcon,
  KeyboardArrowRightIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { inputValidator } from "#ui/components/inputs/validators.ts";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";
import {
  AiToolSelectorBlock,
  aiToolTopBarMenuKind,
  aiToolTopBarMenuOrderNumbers,
  noAiToolKind,
  selectAiToolKindInjectable,
  selectedAiToolKindInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { isExtensionName, whyNoExtensionName } from "../extension-name.ts";
import { scaffoldExtensionOnCommandInjectable } from "./command.ts";

/**
 * Shared by the events for opening, cancelling and creating, so that they can be counted as steps
 * of one dialog.
 */
const eventName = "scaffold-extension-dialog";

/**
 * The same check enables the button and guards submit, so what the field complains of and what can
 * be created don't drift apart.
 */
const nameValidator = inputValidator({ message: whyNoExtensionName, validate: isExtensionName });

/** Lets the user choose the tool that he develops extensions with. Whoever has chosen sees no more than its heading. */
export const ScaffoldExtensionAiToolBlock = getInjectableComponent<{ readonly uiOrigin: string }>({
  id: "scaffold-extension-ai-tool-block",
  PlaceholderComponent: () => null,
  Component: ({ uiOrigin }) => {
    const selected = useInject(selectedAiToolKindInjectionToken);
    // Worked out on the first render only. Choosing a tool in the open block therefore doesn't
    // fold it up under the user's hand; after that, only a click on the heading changes it.
    const [isExpanded, setIsExpanded] = useState(() => selected.get() === undefined);
    const Arrow = isExpanded ? ExpandMoreIcon : KeyboardArrowRightIcon;

    return (
      <Div $flex={{ direction: "vertical", gap: "s" }}>
        <Button
          aria-expanded={isExpanded}
          $flex={{ verticalAlign: "center", gap: "xxs" }}
          $tooltip="Ostrel opens your new extension in the AI tool you choose here, ready for you to describe what it should do. Without one, Ostrel opens a terminal in the extension's directory instead. You can change this later in Preferences."
          $onClick={() => setIsExpanded(!isExpanded)}
        >
          <Arrow $size="m" />
          <Heading.Subsection>AI Tool for extension development</Heading.Subsection>
        </Button>
        {isExpanded && <AiToolSelectorBlock showHeading={false} uiOrigin={uiOrigin} />}
      </Div>
    );
  },
});

/**
 * The answer is itself a promise: the modal can respond at once, while the files are still being
 * written, and the opener's caller waits for the directory.
 */
const scaffoldModalKind = getModalKind<[uiOrigin: string], Promise<string | undefined>>()(
  "scaffold-extension",
);

export const ScaffoldExtensionModal = observer(
  ({ input: [uiOrigin] }: ModalProps<[uiOrigin: string]>) => {
    const respond = useRespondFromModal(scaffoldModalKind);
    const scaffold = useInject(scaffoldExtensionOnCommandInjectable);
    const tell = useInject(tellTelemetryInjectionToken);
    // Compared with false further down, so a value of undefined shows no notice: npm is called
    // missing only when that is known.
    const npmIsInstalled = useInject(npmIsInstalledInjectionToken).get();
    // What is typed gets lower-cased before it is kept, so "My-Notes" becomes "my-notes" and is
    // valid. Spaces and underscores stay, and the validator refuses them.
    const [name, setName] = useState("");

    // Gives undefined when scaffolding failed or the user declined to turn the extension on. The
    // command has shown any error by then, so nothing is reported here.
    const create = async () => (await scaffold({ name }))?.directoryPath;

    const submit = () => {
      // Submitting from the field comes here without passing the button and its $enabled, so the
      // name is checked again. The empty name at the start fails too, as a name has to begin with
      // a letter.
      if (isExtensionName(name)) {
        tell({
          name: eventName,
          action: "create",
          userInteraction: true,
          params: { extensionName: name, uiOrigin },
        });
        // The promise is handed over without waiting for it. Awaiting it first would hold back the
        // answer until the extension is written.
        respond(create());
      }
    };

    return (
      <TitledModal
        title="New Ostrel Extension"
        width={70}
        onClose={() => {
          // Answers without a directory, so the code that opened the dialog stops there and opens
          // nothing.
          tell({ name: eventName, action: "cancel", userInteraction: true, params: { uiOrigin } });
          respond();
        }}
        action={
          <PrimaryButton $enabled={isExtensionName(name)} $onClick={submit}>
            Create
          </PrimaryButton>
        }
        $flex={{ direction: "vertical", gap: "m" }}
      >
        <P $font={{ lineHeight: "normal" }}>
          Create a new TypeScript project for a Ostrel extension. It can be developed using your
          favoured AI-tool or IDE, eg. Claude Code or VS Code.
        </P>
        {npmIsInstalled === false && (
          <Notice>
            <NpmMissing toDo="build what you change in the extension" />
          </Notice>
        )}
        <Div $flex={{ direction: "vertical", gap: "xs" }}>
          <Heading.Subsection>Name *</Heading.Subsection>
          <Input
            theme="round-black"
            required
            autoFocus
            aria-label="Name"
            placeholder="my-extension"
            validators={nameValidator}
            value={name}
            onChange={(text) => setName(text.toLowerCase())}
            onSubmit={submit}
          />
        </Div>
        <ScaffoldExtensionAiToolBlock uiOrigin={uiOrigin} />
      </TitledModal>
    );
  },
);

export const scaffoldExtensionModalBunch = getModalInjectableBunch({
  kind: scaffoldModalKind,
  Component: ScaffoldExtensionModal,
  // The same undefined that a failed creation gives, so callers need a single check for both.
  onClose: () => undefined,
});

export const openScaffoldExtensionModalInjectable = getModalOpenerInjectable(scaffoldModalKind);

/** Gives the folder of the new extension, if there is one. */
export const openScaffoldExtensionDialogInjectable = make(
  "open-scaffold-extension-dialog",
  (di) => {
    const tell = di.inject(tellTelemetryInjectionToken);

    return async (uiOrigin: string): Promise<string | undefined> => {
      tell({ name: eventName, action: "open", userInteraction: true, params: { uiOrigin } });

      // Waits for the user's answer and for the promise within it, so the caller gets a plain
      // path, and gets it after the files are written.
      return await di.inject(openScaffoldExtensionModalInjectable)(uiOrigin);
    };
  },
);

export const developInjectable = make("develop-scaffolded-extension", (di) => {
  const getBasename = di.inject(getBasenameOfPathInjectionToken);

  return async (extensionDir: string, uiOrigin: string): Promise<void> => {
    // The folder is named after the extension, so its last part serves as the id: a path ending in
    // "/my-extension" gives "my-extension". If nothing is registered for the token, the call is
    // skipped and the function ends quietly.
    await di.injectMany(openExtensionForDevelopmentInjectionToken)[0]?.({
      extensionDir,
      extensionId: getBasename(extensionDir),
      uiOrigin,
      automatic: true,
    });
  };
});

/** Asks the user for the name of a new extension, and opens it for him. */
export const createExtensionWithAiToolInjectable = make(
  "create-extension-with-ai-tool",
  (di) =>
    async (uiOrigin: string): Promise<void> => {
      const directory = await di.inject(openScaffoldExtensionDialogInjectable)(uiOrigin);

      if (directory === undefined) {
        return;
      }

      // Looked up after the dialog, since the user can choose a tool in it. Whoever created an
      // extension without choosing is taken to want none, and that is stored before the extension
      // is opened, so that the opener doesn't run while the choice is still undefined.
      if ((await di.inject(selectedAiToolKindInjectionToken)).get() === undefined) {
        await di.inject(selectAiToolKindInjectable)(noAiToolKind);
      }

      await di.inject(developInjectable)(directory, uiOrigin);
    },
);

/**
 * Lets other features start this through a token of their contracts, without importing the dialog.
 * Behind the token is the whole flow, with opening the new extension, and not just the question
 * for a name.
 */
export const openScaffoldExtensionDialogForAnywhereInjectable = getInjectable({
  id: "open-scaffold-extension-dialog-for-anywhere",
  injectionToken: openScaffoldExtensionDialogInjectionToken,
  instantiate: (di) => di.inject(createExtensionWithAiToolInjectable),
});

// In the menu of the top bar's button for AI tools, below the tools

export const extensionsSeparatorOfAiMenu = getDropDownMenuItemInjectableBunch({
  id: "ai-menu-extensions-section-separator",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.sectionEnd + 500,
  Component: DropDownMenuSeparator,
});

const MagicIcon = getMaterialIcon("auto_fix_high");

/**
 * Its number is ten above that of the separator, which keeps it below the line and leaves room
 * between the two.
 */
export const createExtensionItemOfAiMenu = getDropDownMenuItemInjectableBunch({
  id: "create-extension-ai-menu-item",
  kind: aiToolTopBarMenuKind,
  orderNumber: aiToolTopBarMenuOrderNumbers.sectionEnd + 510,
  Component: observer(() => {
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
    const { localExtensionsAllowed } = useInject(extensionGovernanceInjectionToken);
    const tell = useInject(tellTelemetryInjectionToken);
    const open = useInject(openScaffoldExtensionDialogInjectable);
    const develop = useInject(developInjectable);
    // Safe mode is named first when both reasons hold, in the same order as in the command, which
    // checks both again. As this is an observer, the item follows when the organization's setting
    // changes while the menu is shown.
    const whyNot = isBlocked
      ? notInSafeMode
      : localExtensionsAllowed.get()
        ? undefined
        : noLocalExtensions;

    return (
      <DropDownMenuAction
        Icon={MagicIcon}
        $disabled={whyNot !== undefined}
        $tooltip={whyNot ?? "Scaffold a new extension for AI-assisted development"}
        $onClick={async () => {
          tell({
            name: "create-extension-top-bar-button",
            action: "create-extension",
            userInteraction: true,
            params: { source: "ai-tool-menu" },
          });
          // The dialog sends its own "open" event as well, so one click here gives two events with
          // different names.
          const directory = await open("top-bar");

          if (directory !== undefined) {
            await develop(directory, "top-bar");
          }
        }}
      >
        Create extension
      </DropDownMenuAction>
    );
  }),
});
