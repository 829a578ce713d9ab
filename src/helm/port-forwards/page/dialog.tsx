/*
 * Shows the port forwarding dialog for whichever request is in a shared observable box. Opening
 * puts a request in the box and closing empties it, and the observing dialog follows. The form
 * keeps its own draft of the port, protocol and browser choice, and hands them to the `onSubmit`
 * of the request, so what happens with them is up to whoever opened the dialog.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { LabelledCheckbox } from "#ui/components/inputs/labelled-checkbox.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Div, Form, Label } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { openPortForwardDialogInjectionToken, type PortForwardRequest } from "../contracts.ts";

/**
 * Undefined means closed. Being shallow, the box keeps the request as it was passed in, instead of
 * turning its plain objects into observable copies.
 */
export const portForwardDialogStateInjectable = make("port-forward-dialog-state", () =>
  observable.box<PortForwardRequest | undefined>(undefined, { deep: false }),
);

export const openPortForwardDialogInjectable = provide(
  openPortForwardDialogInjectionToken,
  (di) => (request) => runInAction(() => di.inject(portForwardDialogStateInjectable).set(request)),
);

export const closePortForwardDialogInjectable = make(
  "close-port-forward-dialog",
  (di) => () => runInAction(() => di.inject(portForwardDialogStateInjectable).set(undefined)),
);

const PortForwardForm = ({ portForward, openInBrowser = false, onSubmit }: PortForwardRequest) => {
  const close = useInject(closePortForwardDialogInjectable);
  const inputId = useId();
  const { name, forwardPort, protocol } = portForward;
  // A local port of 0 shows as an empty field, so that the "Random" placeholder can be seen.
  const [port, setPort] = useState(forwardPort ? String(forwardPort) : "");
  // Any protocol but "https", a missing one included, leaves the box unticked and is submitted as
  // "http".
  const [isHttps, setIsHttps] = useState(protocol === "https");
  const [opensBrowser, setOpensBrowser] = useState(openInBrowser);

  return (
    <Form
      onSubmit={(event) => {
        // Without this, the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // An empty field is parsed to NaN, not 0, so each `onSubmit` has to allow for that, as
        // with `desiredPort || 0`. The result isn't awaited: the dialog closes at once, and
        // `onSubmit` has to report its own failures.
        void onSubmit({
          desiredPort: Number.parseInt(port, 10),
          openInBrowser: opensBrowser,
          portForward: { ...portForward, protocol: isHttps ? "https" : "http" },
        });
        close();
      }}
    >
      <DialogHeader onClose={close}>
        Port Forwarding for <b>{name}</b>
      </DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "m" }}>
        <Div $flex={{ verticalAlign: "center", gap: "s" }}>
          <Label htmlFor={inputId} $flexChild="fixed">
            Local port to forward from:
          </Label>
          <Input
            id={inputId}
            theme="round-black"
            type="number"
            min={0}
            max={65_535}
            placeholder="Random"
            autoFocus
            value={port}
            onChange={setPort}
          />
        </Div>
        <LabelledCheckbox label="https" checked={isHttps} $onClick={() => setIsHttps(!isHttps)} />
        <LabelledCheckbox
          label="Open in Browser"
          checked={opensBrowser}
          $onClick={() => setOpensBrowser(!opensBrowser)}
        />
      </DialogContent>
      <DialogFooter>
        <PlainButton type="button" $onClick={close}>
          Cancel
        </PlainButton>
        <PrimaryButton type="submit">{forwardPort ? "Modify" : "Start"}</PrimaryButton>
      </DialogFooter>
    </Form>
  );
};

export const PortForwardDialog = observer(() => {
  // Read while rendering, so that the observer renders again when a request is set or cleared. The
  // form is keyed by the forward, because its drafts take their initial values only on mounting: a
  // request for another forward, coming while the dialog is open, mounts a new form instead of
  // keeping the old port.
  const request = useInject(portForwardDialogStateInjectable).get();
  const close = useInject(closePortForwardDialogInjectable);

  return (
    <Dialog isOpen={request !== undefined} close={close} className="PortForwardDialog">
      {request && <PortForwardForm key={JSON.stringify(request.portForward)} {...request} />}
    </Dialog>
  );
});

export const portForwardDialogInjectable = getInjectable({
  id: "port-forward-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => PortForwardDialog,
});
