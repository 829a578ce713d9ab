/*
 * Shows the kubeconfig of a service account in a dialog, from which it can be copied or saved to a
 * file. A shared observable state drives it: the dialog is there while the state holds a
 * kubeconfig, and closing it sets the state to undefined. The root component only watches that
 * state, and the inner one holds the editor and the buttons.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useId } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  copyToClipboardInjectionToken,
  showFileSaveDialogInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel } from "#ui/components/code-editor/text-models.ts";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { kubeConfigDialogStateInjectable, type ShownKubeconfig } from "./kubeconfig.tsx";

/** It lets everybody in who can read it. */
const onlyForTheUser = 0o600;

/**
 * Asks where to save the text, writes it there and tells the user how that went.
 */
export const downloadKubeConfigInjectable = getInjectable({
  id: "download-kube-config",
  // The dependencies are resolved once here, so the returned function can be called from any
  // handler with just a name and a text.
  instantiate: (di) => {
    const showSaveDialog = di.inject(showFileSaveDialogInjectionToken);
    const writeFile = di.inject(writeFileAtomicallyInjectionToken);
    const showError = di.inject(showErrorNotificationInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);

    return async (fileName: string, config: string) => {
      const { canceled, filePath } = await showSaveDialog({
        title: "Save Kubeconfig",
        defaultPath: fileName,
        buttonLabel: "Save",
        filters: [{ name: "Kubeconfig Files", extensions: ["yaml", "yml"] }],
      });

      // Dismissing the save dialog is no failure, so nothing is written and no message appears.
      if (canceled) {
        return;
      }

      // The mode 0o600 allows reading and writing to the owner of the file and nothing to the
      // group or others. A failed write comes back as a result, which is why there is no `catch`.
      const written = await writeFile(filePath, config, { mode: onlyForTheUser });

      if (written.isOk) {
        showSuccess("KubeConfig downloaded successfully");
      } else {
        showError(
          <>
            <P>Failed to download KubeConfig file:</P>
            <P>{formatUnknownError(written.error)}</P>
          </>,
        );
      }
    };
  },
});

const CopyIcon = getMaterialIcon("assignment");
const DownloadIcon = getMaterialIcon("cloud_download");

/**
 * Mounted only while there is something to show, so its id and its clean-up belong to one stay on
 * the screen.
 */
const OpenDialog = ({ config, name, fileName }: ShownKubeconfig) => {
  // The text under the id of an editor outlives the editor.
  const editorId = `service-account-kubeconfig-dialog-${useId()}`;
  const state = useInject(kubeConfigDialogStateInjectable);
  const copyToClipboard = useInject(copyToClipboardInjectionToken);
  const download = useInject(downloadKubeConfigInjectable);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  // Clearing the state makes the observer below render nothing, which unmounts this component and
  // so runs its clean-up. MobX wants changes to observable state made in an action.
  const close = () => runInAction(() => state.set(undefined));

  // The effect does nothing on mounting; the function it returns runs on unmounting. Without it,
  // the text of each kubeconfig shown would stay in memory under its id.
  useEffect(() => () => disposeOfTextModel(editorId), [editorId]);

  return (
    <Dialog isOpen wide close={close}>
      <DialogHeader onClose={close}>
        ServiceAccount <b>{name}</b> KubeConfig
      </DialogHeader>
      <DialogContent>
        <MonacoEditor id={editorId} value={config} readOnly style={{ height: 400 }} />
      </DialogContent>
      <DialogFooter>
        <Div $flex={{ gap: "xs" }}>
          <PlainButton
            Icon={CopyIcon}
            $onClick={() => {
              // Copies the text given to the dialog, which is also what the read-only editor
              // displays.
              copyToClipboard(config);
              showSuccess("Config copied to clipboard");
            }}
          >
            Copy to clipboard
          </PlainButton>
          <PlainButton Icon={DownloadIcon} $onClick={() => download(fileName, config)}>
            Download file
          </PlainButton>
        </Div>
        <PlainButton $onClick={close}>Close</PlainButton>
      </DialogFooter>
    </Dialog>
  );
};

/**
 * It has to be an observer: `get()` is read while rendering, and that is what makes it render
 * again when the state is set or cleared.
 */
const KubeConfigDialog = observer(() => {
  const shown = useInject(kubeConfigDialogStateInjectable).get();

  // With an undefined state this yields undefined, for which React renders nothing.
  return shown && <OpenDialog {...shown} />;
});

/**
 * Registered as a child of the application root, so that it is mounted independently of the page
 * that asks for the dialog.
 */
export const kubeConfigDialogInjectable = getInjectable({
  id: "kube-config-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  // Returns the component itself, not an element of it.
  instantiate: () => KubeConfigDialog,
});
