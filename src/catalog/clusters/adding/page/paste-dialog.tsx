/*
 * Asks for a pasted kubeconfig and answers whether clusters were added. The opener first tells the
 * registered listeners, then opens the modal and waits for its answer. Inside, the editor fills
 * the text state, the button hands that text to the submit step, and only a successful submit
 * answers with true.
 */
import { useEffect, useState } from "react";
import { openAddKubeconfigDialogInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { onOpenAddKubeconfigDialogInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { embeddedEditorOptions } from "#ui/components/code-editor/editor-options.ts";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel } from "#ui/components/code-editor/text-models.ts";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Code, P } from "#ui/elements/elements.ts";
import { submitPasteInjectable } from "./paste.ts";

/** Answers true once clusters were added. */
const addKubeconfigModalKind = getModalKind<[], true>()("add-kubeconfig");

/**
 * Names the editor's text model. The editor and the cleanup on unmount have to use the same id, or
 * the model would stay behind.
 */
const editorId = "add-kubeconfigs";
const documentation =
  "https://kubernetes.io/docs/concepts/configuration/organize-cluster-access-kubeconfig/";

const PasteDialog = () => {
  const respond = useRespondFromModal(addKubeconfigModalKind);
  const submit = useInject(submitPasteInjectable);
  const openLink = useInject(openLinkInBrowserInjectionToken);
  const [text, setText] = useState("");

  // The effect does nothing on mount; the function it returns runs on unmount and disposes of the
  // text model, so the pasted text does not linger under this id after the dialog is gone.
  useEffect(() => () => disposeOfTextModel(editorId), []);

  return (
    <TitledModal
      title="Add Clusters from Kubeconfig"
      width={80}
      onClose={respond}
      action={
        <PrimaryButton
          $enabled={text.trim() !== ""}
          $onClick={async () => {
            // A failed submit gives no answer, so the dialog stays open with the text in place for
            // another try. The submit step shows its own error messages, which is why nothing is
            // reported here.
            if (await submit(text)) {
              respond(true);
            }
          }}
        >
          Add Clusters
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      <P>
        Clusters added here are not merged into the <Code>~/.kube/config</Code> file. Read{" "}
        <Button role="link" $color="link" $onClick={() => openLink(documentation)}>
          more
        </Button>{" "}
        about adding clusters.
      </P>
      <MonacoEditor
        id={editorId}
        autoFocus
        style={{ height: 200 }}
        options={embeddedEditorOptions}
        onChange={setText}
      />
    </TitledModal>
  );
};

export const addKubeconfigModal = getModalInjectableBunch({
  kind: addKubeconfigModalKind,
  Component: PasteDialog,
  // Closing without a successful submit yields undefined, which the opener below turns into false.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openAddKubeconfigModalInjectable = getModalOpenerInjectable(addKubeconfigModalKind);

export const openAddKubeconfigDialogInjectable = provide(
  openAddKubeconfigDialogInjectionToken,
  (di) => {
    const openModal = di.inject(openAddKubeconfigModalInjectable);

    return async () => {
      // Listeners are looked up at each opening, so ones registered later are told too. They run
      // in turn before the modal opens and are not awaited; an exception from one of them keeps
      // the modal from opening.
      for (const tell of di.injectMany(onOpenAddKubeconfigDialogInjectionToken)) {
        tell();
      }

      return (await openModal()) ?? false;
    };
  },
);
