/*
 * Lets the user install an extension from a directory on this computer. The button in the block
 * runs a function that opens a file dialog, reads the chosen manifest for its name, asks for
 * confirmation and hands the path to the installer. The same block is registered on the
 * preferences page for extensions. While installing is ruled out, the button is disabled and its
 * tooltip says why.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { FolderOpenIcon } from "#ui/components/icons/named-icons.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import {
  extensionsPreferencePageKind,
  getPreferencePageInjectableBunch,
} from "#workspace/preferences/contracts.ts";
import {
  confirmTurningOnLocalExtensionInjectionToken,
  installExtensionInjectionToken,
} from "../contracts.ts";
import { noLocalExtensions, notInSafeMode } from "./contracts.ts";

export const installExtensionFromFileSystemInjectable = make(
  "install-extension-from-file-system",
  (di) => {
    const pick = di.inject(openPathPickingDialogInjectionToken);
    const install = di.inject(installExtensionInjectionToken);

    return async (): Promise<void> => {
      // The filter goes by file ending, so other JSON files can be picked as well. Hidden files
      // are shown because the directory for local extensions lies under a folder whose name starts
      // with a dot.
      const { canceled, paths } = await pick({
        message: "Choose the package.json of an Extension",
        buttonLabel: "Install",
        filters: [{ name: "package.json", extensions: ["json"] }],
        properties: ["openFile", "showHiddenFiles"],
      });
      const [packageJsonPath] = paths;

      // A closed dialog and an empty choice both end here, before any file is read or any question
      // asked.
      if (canceled || !packageJsonPath) {
        return;
      }

      const read = await di.inject(readJsonFileInjectable)(packageJsonPath);
      // Object() turns undefined and null into an empty object, so a failed read or a file holding
      // just null gives an undefined name instead of throwing.
      const { name } = Object(read.isOk ? read.value : undefined);
      // The question needs a name to show. Without one it is skipped and the path goes straight to
      // the installer, which shows an error if the installation fails.
      const goesOn =
        typeof name !== "string" ||
        (await di.inject(confirmTurningOnLocalExtensionInjectionToken)({
          name,
          packageJsonPath,
          uiOrigin: "settings",
          going: "installed",
        }));

      if (goesOn) {
        // The outcome isn't looked at here, since the installer itself notifies of success and
        // shows errors.
        await install(packageJsonPath);
      }
    };
  },
);

export const InstallFromFileSystemBlock = getInjectableComponent({
  id: "install-from-file-system-block",
  Component: observer(() => {
    const install = useInject(installExtensionFromFileSystemInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
    const { localExtensionsAllowed } = useInject(extensionGovernanceInjectionToken);
    // One value serves as both switch and explanation: undefined enables the button, a text
    // disables it and becomes the tooltip. Safe mode is checked first, so its message wins where
    // the organization forbids local extensions too. The allowance is read while rendering, so the
    // observer renders again when it changes.
    const whyNot = isBlocked
      ? notInSafeMode
      : localExtensionsAllowed.get()
        ? undefined
        : noLocalExtensions;

    return (
      <SectionBlock>
        <SectionBlock.Title>Install from File System</SectionBlock.Title>
        <SectionBlock.Content>
          <P>
            Install a local extension from a directory on this computer by picking its package.json.
            Nothing is fetched from npm, so this works in airgapped environments too.
          </P>
          <P>
            An uninstalled local extension keeps its files. Pick its package.json again to restore
            it.
          </P>
          <Div $flex={{ direction: "horizontal" }}>
            <PrimaryButton
              Icon={FolderOpenIcon}
              $enabled={!whyNot}
              $tooltip={whyNot}
              $onClick={install}
            >
              Install from File System
            </PrimaryButton>
          </Div>
        </SectionBlock.Content>
      </SectionBlock>
    );
  }),
});

export const extensionsPreferencePageBunch = getPreferencePageInjectableBunch({
  id: extensionsPreferencePageKind,
  Label: () => "Extensions",
  orderNumber: 55,
  blocks: [
    {
      id: "install-from-file-system",
      orderNumber: 30,
      Component: InstallFromFileSystemBlock,
      isForUserAlone: true,
    },
  ],
});
