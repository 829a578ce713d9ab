/*
 * Shows the kubeconfig of a service account in a modal of the modal stack, from which it can be
 * copied or saved to a file. The kind ties the parts together: the opener takes a kubeconfig and
 * the registered component receives it as input. The component closes by responding through that
 * same kind. Nothing is kept outside the modal apart from the text of the editor, which is
 * disposed of on unmounting.
 */
import { useEffect, useId } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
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
import { embeddedEditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel } from "#ui/components/code-editor/text-models.ts";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { P } from "#ui/elements/elements.ts";

/** It lets everybody in who can read it. */
const onlyForTheUser = 0o600;

/**
 * Resolves its dependencies once and returns the function that saves a text. Cancelling ends it
 * silently; otherwise the user is told of success or failure.
 */
export const downloadKubeConfigInjectable = make("download-kube-config", (di) => {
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

    // There is no chosen path to write to in this case.
    if (canceled) {
      return;
    }

    // A kubeconfig can carry a token that works for whoever has it, so the file is created with
    // 0o600: its owner may read and write it, others may do neither.
    const written = await writeFile(filePath, config, { mode: onlyForTheUser });

    // The write reports failure in its result, so this check is what keeps a failed save from
    // being announced as a success.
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
});

/**
 * What the opener must be given. All of it is prepared beforehand; the modal loads nothing itself.
 */
type ShownKubeconfig = {
  /**
   * The finished YAML text, shown, copied and saved unchanged.
   */
  readonly config: string;
  /**
   * Used in the title only.
   */
  readonly name: string;
  /**
   * Just the suggestion in the save dialog, where the user may choose another name.
   */
  readonly fileName: string;
};

/**
 * The type argument is a tuple because it lists the arguments of the opener, here a single one.
 * The component unpacks the same tuple from `input`.
 */
const kubeconfigModalKind = getModalKind<[ShownKubeconfig]>()("service-account-kubeconfig");
const CopyIcon = getMaterialIcon("assignment");
const DownloadIcon = getMaterialIcon("cloud_download");

/**
 * `useId` keeps the ids of editors apart when several of these modals are mounted, so they don't
 * share one text.
 */
const KubeconfigDialog = ({
  input: [{ config, name, fileName }],
}: ModalProps<[ShownKubeconfig]>) => {
  // The text under the id of an editor outlives the editor.
  const editorId = `service-account-kubeconfig-${useId()}`;
  // Has to use the kind this component is registered under, since the answer goes to the modal of
  // that kind.
  const respond = useRespondFromModal(kubeconfigModalKind);
  const copyToClipboard = useInject(copyToClipboardInjectionToken);
  const download = useInject(downloadKubeConfigInjectable);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);

  // Only the returned function does anything: it frees the editor's text when the modal goes away.
  useEffect(() => () => disposeOfTextModel(editorId), [editorId]);

  return (
    <TitledModal
      title={
        <>
          ServiceAccount <b>{name}</b> KubeConfig
        </>
      }
      width={80}
      onClose={respond}
      closeLabel="Close"
      tools={
        <>
          <PlainButton
            Icon={CopyIcon}
            $onClick={() => {
              // Works on the text passed in, so it doesn't depend on what is selected in the
              // editor.
              copyToClipboard(config);
              showSuccess("Config copied to clipboard");
            }}
          >
            Copy to clipboard
          </PlainButton>
          <PlainButton Icon={DownloadIcon} $onClick={() => download(fileName, config)}>
            Download file
          </PlainButton>
        </>
      }
      $padding="zero"
    >
      <MonacoEditor
        id={editorId}
        value={config}
        readOnly
        options={embeddedEditorOptions}
        style={{ height: 380 }}
      />
    </TitledModal>
  );
};

/**
 * Connects the kind with its component; the opener below knows the kind alone.
 */
export const kubeconfigModal = getModalInjectableBunch({
  kind: kubeconfigModalKind,
  Component: KubeconfigDialog,
  // Closing carries no answer, as the modal only displays something.
  onClose: () => undefined,
});

/**
 * Other code opens the modal through this and needs no access to the component.
 */
export const openKubeconfigModalInjectable = getModalOpenerInjectable(kubeconfigModalKind);
