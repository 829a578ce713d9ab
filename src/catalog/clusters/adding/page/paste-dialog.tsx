import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Button, Code, P, TextArea } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { pasteInjectable, submitPasteInjectable } from "./paste.ts";

const documentation =
  "https://kubernetes.io/docs/concepts/configuration/organize-cluster-access-kubeconfig/";

const PasteDialog = observer(() => {
  const paste = useInject(pasteInjectable);
  const submit = useInject(submitPasteInjectable);
  const openLink = useInject(openLinkInBrowserInjectionToken);
  const pasted = paste.get();
  const close = () => runInAction(() => paste.set(undefined));

  return (
    pasted && (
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
          <TextArea
            id="add-kubeconfigs"
            aria-label="Kubeconfig"
            autoFocus
            spellCheck={false}
            $style={{ height: 200, fontFamily: "var(--font-monospace)", resize: "vertical" }}
            $padding="xs"
            $border={{ width: "xxs", color: "grey30", radius: "m" }}
            $backgroundColor="grey100"
            $color="textHighlight"
            $font={{ size: "xs" }}
            value={pasted.value}
            onChange={({ currentTarget: { value } }) =>
              runInAction(() => paste.set({ ...pasted, value }))
            }
          />
        </DialogContent>
        <DialogFooter>
          <PlainButton $onClick={close}>Cancel</PlainButton>
          <PrimaryButton $enabled={pasted.value.trim() !== ""} $onClick={submit}>
            Add Clusters
          </PrimaryButton>
        </DialogFooter>
      </Dialog>
    )
  );
});

export const pasteDialogInjectable = getInjectable({
  id: "add-kubeconfig-dialog",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => PasteDialog,
});
