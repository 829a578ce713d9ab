import { observer } from "mobx-react";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { showKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { DialogContent, DialogFooter, DialogHeader } from "#ui/components/modals/dialog.tsx";
import { PlaceLine } from "#ui/components/modals/place.tsx";
import { Form } from "#ui/elements/elements.ts";

type Props = {
  readonly clusterId: string;
  readonly title: string;
  readonly submitLabel?: string;
  /** Whether there is enough to begin with, besides what the fields themselves require. */
  readonly isComplete?: boolean;
  /** Gives the object whose details are to be shown, if any. */
  readonly submit: () => Promise<KubeObject | undefined>;
  /** What could not be done: "creating role" */
  readonly purpose: string;
  readonly close: () => void;
  readonly children: ReactNode;
};

const PlaceOfCluster = observer(({ clusterId }: { readonly clusterId: string }) => (
  <PlaceLine
    clusterId={clusterId}
    cluster={useInject(clusterDisplayNameInjectionToken, clusterId).get()}
  />
));

/** Stays open with all that the user has entered until the cluster has taken it. */
export const CreateForm = ({
  clusterId,
  title,
  submitLabel = "Create",
  isComplete = true,
  submit,
  purpose,
  close,
  children,
}: Props) => {
  const showError = useInject(showCheckedErrorNotificationInjectionToken);
  const showDetails = useInjectDeferAwait(
    showKubeDetailsPanelWithAutoDetectionInjectionToken,
    clusterId,
  );
  const [isRunning, setIsRunning] = useState(false);
  // A second Enter may come before the first one is drawn.
  const isSubmitted = useRef(false);
  // Once the user has cancelled, another dialog may be open.
  const isShown = useRef(false);

  useEffect(() => {
    isShown.current = true;

    return () => {
      isShown.current = false;
    };
  }, []);

  const run = async () => {
    if (isSubmitted.current || !isComplete) {
      return;
    }

    isSubmitted.current = true;
    setIsRunning(true);

    try {
      const object = await submit();

      if (!isShown.current) {
        return;
      }

      close();

      if (object?.selfLink) {
        void showDetails(object.selfLink);
      }
    } catch (error) {
      showError(error, `Unknown error occurred while ${purpose}`, { clusterId });
    } finally {
      isSubmitted.current = false;
      setIsRunning(false);
    }
  };

  return (
    <Form
      $flex={{ direction: "vertical" }}
      $style={{ minHeight: 0 }}
      onSubmit={(event) => {
        event.preventDefault();
        void run();
      }}
      // The fields say by themselves what is wrong with them.
      onInvalidCapture={(event) => event.preventDefault()}
    >
      <DialogHeader onClose={close}>{title}</DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "m" }}>
        <PlaceOfCluster clusterId={clusterId} />
        {children}
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <PrimaryButton type="submit" $enabled={isComplete && !isRunning}>
          {submitLabel}
        </PrimaryButton>
      </DialogFooter>
    </Form>
  );
};
