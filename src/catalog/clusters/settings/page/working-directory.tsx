/*
 * Lets the user type or pick the folder in which terminals of a cluster start. Typing, picking and
 * clearing all end in the same preference box, so there is no second copy of the path to keep in
 * step. Since the component observes that box, a picked folder shows up in the text field without
 * further work.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { CloseIcon, FolderIcon } from "#ui/components/icons/named-icons.tsx";
import { TextBoxSetting } from "#ui/components/layout/setting.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

const StartingWorkingDirectory = observer(({ clusterId }: { readonly clusterId: string }) => {
  const folder = useInject(
    clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
    clusterId,
  );
  const isWindows = useInject(isWindowsInjectionToken);
  const openPathPicker = useInject(openPathPickingDialogInjectionToken);

  // Only the first path is taken, as the setting holds one folder. A canceled dialog leaves the
  // present value alone.
  const pick = async () => {
    const { canceled, paths } = await openPathPicker({
      message: "Choose Working Directory",
      buttonLabel: "Pick",
      properties: ["openDirectory", "showHiddenFiles"],
    });

    if (!canceled) {
      // What follows an await no longer belongs to an action that was running before it, so the
      // change needs one of its own.
      runInAction(() => folder.set(paths[0]));
    }
  };

  // The clearing icon is there only while the box has a non-empty text. Clearing stores undefined
  // instead of an empty text.
  return (
    <Div {...forUserAlone}>
      <TextBoxSetting
        title="Starting Working Directory"
        placeholder={isWindows ? "$USERPROFILE" : "$HOME"}
        hint="An explicit start path where the terminal will be launched, this is used as the current working directory (cwd) for the shell process."
        box={folder}
        trailing={
          <>
            {folder.get() && (
              <CloseIcon
                title="Clear"
                $tooltip="Clear"
                $onClick={() => runInAction(() => folder.set(undefined))}
              />
            )}
            <FolderIcon
              title="Pick from filesystem"
              $tooltip="Pick from filesystem"
              $onClick={pick}
            />
          </>
        }
      />
    </Div>
  );
});

export const workingDirectoryBlockInjectable = getSettingsBlockInjectable({
  id: "starting-working-directory",
  parentId: "terminal",
  orderNumber: 10,
  Component: StartingWorkingDirectory,
});
