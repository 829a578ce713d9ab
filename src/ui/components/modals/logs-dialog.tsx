/*
 * Shows a program's output as selectable text in a dialog, with buttons to copy it and to close.
 * Whether it is open is up to the caller, through the remaining dialog props. The styles apply
 * below the class LogsDialog, which the component sets itself, so the two must change together.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Code } from "#ui/elements/elements.ts";
import { Dialog, DialogFooter, DialogHeader, type DialogProps } from "./dialog.tsx";

/** Shows what a program has said: `<LogsDialog title="Failed to install" logs={output} isOpen close={close} />` */
export const LogsDialog = ({
  title,
  logs,
  close,
  ...props
}: Omit<DialogProps, "children"> & { readonly title: string; readonly logs: string }) => {
  const copy = useInject(copyToClipboardInjectionToken);

  // The class name comes after the spread and so replaces one from the caller. When logs is empty,
  // a sentence is shown in its place, but the copy button still passes on logs itself.
  return (
    <Dialog {...props} close={close} className="LogsDialog">
      <div className="Wizard">
        <DialogHeader onClose={close}>{title}</DialogHeader>
        <div className="DialogContent WizardStep">
          <div className="step-content">
            <Code $block $textSelectable>
              {logs || "There are no logs available."}
            </Code>
          </div>
        </div>
        <DialogFooter>
          <PlainButton $onClick={() => copy(logs)}>Copy to clipboard</PlainButton>
          <PlainButton $onClick={() => close?.()}>Close</PlainButton>
        </DialogFooter>
      </div>
    </Dialog>
  );
};

/**
 * Only the code block scrolls, at half the height of the window. Its line breaks are kept, and
 * long lines wrap.
 */
export const logsDialogStylesheet = asStylesheet({
  id: "ui/components/modals/logs-dialog.css",
  css: `
.LogsDialog {
  width: auto;

  .Wizard {
    --wizard-width: 70vw;
    --wizard-spacing: calc(var(--unit) * 3);

    width: var(--wizard-width);
  }

  .WizardStep .step-content { margin: var(--wizard-spacing); }
  .WizardStep code { max-height: 50vh; overflow: auto; white-space: pre-wrap; }
}
`,
});
