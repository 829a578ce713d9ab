import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { FolderOpenIcon } from "#ui/components/icons/named-icons.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import {
  extensionsPreferencePageKind,
  getPreferencePageInjectableBunch,
} from "#workspace/preferences/contracts.ts";
import { installExtensionInjectionToken } from "../contracts.ts";

export const installExtensionFromFileSystemInjectable = make(
  "install-extension-from-file-system",
  (di) => {
    const pick = di.inject(openPathPickingDialogInjectionToken);
    const install = di.inject(installExtensionInjectionToken);

    return async (): Promise<void> => {
      const { canceled, paths } = await pick({
        message: "Choose the package.json of an Extension",
        buttonLabel: "Install",
        filters: [{ name: "package.json", extensions: ["json"] }],
        properties: ["openFile", "showHiddenFiles"],
      });
      const [packageJsonPath] = paths;

      if (!canceled && packageJsonPath) {
        await install(packageJsonPath);
      }
    };
  },
);

const notInSafeMode =
  "Ostrel is running in safe mode, which leaves out all extensions. Restart it to install one.";

export const InstallFromFileSystemBlock = getInjectableComponent({
  id: "install-from-file-system-block",
  Component: observer(() => {
    const install = useInject(installExtensionFromFileSystemInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);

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
              $enabled={!isBlocked}
              $tooltip={isBlocked ? notInSafeMode : undefined}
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
    { id: "install-from-file-system", orderNumber: 30, Component: InstallFromFileSystemBlock },
  ],
});
