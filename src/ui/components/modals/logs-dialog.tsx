import { useInject } from "#core/container/components/use-inject.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Code } from "#ui/elements/elements.ts";
import { Dialog, DialogContent, DialogFooter, DialogHeader, type DialogProps } from "./dialog.tsx";

/** Shows what a program has said: `<LogsDialog title="Failed to install" logs={output} isOpen close={close} />` */
export const LogsDialog = ({
  title,
  logs,
  close,
  ...props
}: Omit<DialogProps, "children"> & { readonly title: string; readonly logs: string }) => {
  const copy = useInject(copyToClipboardInjectionToken);

  return (
    <Dialog wide {...props} close={close} className="LogsDialog">
      <DialogHeader onClose={close}>{title}</DialogHeader>
      <DialogContent>
        <Code
          $block
          $textSelectable
          $style={{ maxHeight: "50vh", overflow: "auto", whiteSpace: "pre-wrap" }}
        >
          {logs || "There are no logs available."}
        </Code>
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={() => copy(logs)}>Copy to clipboard</PlainButton>
        <PlainButton $onClick={() => close?.()}>Close</PlainButton>
      </DialogFooter>
    </Dialog>
  );
};
