import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { MonacoEditor } from "#ui/components/code-editor/monaco-editor.tsx";
import { disposeOfTextModel } from "#ui/components/code-editor/text-models.ts";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Button, Code, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { pasteInjectable, submitPasteInjectable } from "./paste.ts";

const editorId = "add-kubeconfigs";
const documentation =
  "https://kubernetes.io/docs/concepts/configuration/organize-cluster-access-kubeconfig/";

const OpenDialog = observer(() => {
  const paste = useInject(pasteInjectable);
  const submit = useInject(submitPasteInjectable);
  const openLink = useInject(openLinkInBrowserInjectionToken);
  const { value = "", onSuccessfulSubmit } = paste.get() ?? {};
  const close = () => runInAction(() => paste.set(undefined));

  useEffect(() => () => disposeOfTextModel(editorId), []);

  return (
    <Dialog isOpen wide close={close}>
      <DialogHeader onClose={close}>Add Clusters from Kubeconfig</DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
        <P>
          Clusters added here are not merged into the <Code>~/.kube/config</Code> file. Read{" "}
          <Button role="link" $color="link" $onClick={() => openLink(documentation)}>
            more
          </Button>{" "}
          about adding clusters.
        </P>
        <MonacoEditor
          id={editorId}
          value={value}
          autoFocus
          style={{ height: 200 }}
          options={{ minimap: { enabled: false }, scrollBeyondLastLine: false }}
          onChange={(text) => runInAction(() => paste.set({ value: text, onSuccessfulSubmit }))}
        />
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <PrimaryButton $enabled={value.trim() !== ""} $onClick={submit}>
          Add Clusters
        </PrimaryButton>
      </DialogFooter>
    </Dialog>
  );
});

const PasteDialog = observer(() => useInject(pasteInjectable).get() && <OpenDialog />);

export const pasteDialogInjectable = getInjectable({
  id: "add-kubeconfig-dialog",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => PasteDialog,
});
