/*
 * Shows a modal that sets the number of replicas, and sends the chosen number to the object's
 * scale subresource. The caller passes a promise of the current and wanted numbers, and until it
 * resolves the modal shows a spinner and keeps its button disabled. Then the choice starts at the
 * current number and lives in the component's own state. A successful patch closes the modal,
 * while a failed one leaves it open with a notification.
 */
import { clamp } from "es-toolkit";
import { useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  createPassingFailures,
  showErrorNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toPatchHeader } from "#kube/api/paths.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { apiKubePatchInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Slider } from "#ui/components/controls/slider.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { PlaceLine } from "#ui/components/modals/place.tsx";
import { Div, P } from "#ui/elements/elements.ts";

/**
 * One patching function for each cluster id, since the id is the key of the singleton.
 */
export const scaleKubeObjectInjectable = getInjectable({
  id: "scale-kube-object",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const patch = di.inject(apiKubePatchInjectionToken, clusterId);

    // The scale subresource lets the number change without touching the rest of the object. With a
    // uid, the request is meant for that very object and not for a later one of the same name.
    // Without it the spread adds nothing, so no metadata is sent.
    return (selfLink: string, replicas: number, uid?: string) =>
      patch({
        path: `${selfLink}/scale`,
        data: {
          apiVersion: "autoscaling/v1",
          kind: "Scale",
          ...(uid && { metadata: { uid } }),
          spec: { replicas },
        },
        init: { headers: { "content-type": toPatchHeader("strategic") } },
      });
  },
});

/** How many replicas there are, and how many there are to be. */
export type Replicas = { readonly current: number; readonly wanted: number };

export type Scaling = {
  readonly clusterId: string;
  readonly object: KubeObject;
  /**
   * A promise and not the numbers themselves, so the modal can open before the cluster has
   * answered.
   */
  readonly replicas: Promise<Replicas>;
};

/**
 * The empty first call fixes the type of the input, a tuple with one scaling, and the second gives
 * the name. Component, bunch and opener share this kind, which ties them together.
 */
const scaleModalKind = getModalKind<[Scaling]>()("scale");

const ScaleDialog = ({ input: [scaling] }: ModalProps<[Scaling]>) => {
  const { clusterId, object, replicas } = scaling;
  const respond = useRespondFromModal(scaleModalKind);
  const scale = useInject(scaleKubeObjectInjectable, clusterId);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);
  const showError = useInject(showErrorNotificationInjectionToken);
  // The initializer runs once for each mounted modal, so a later submit can take back the failure
  // that an earlier one has shown.
  const [failures] = useState(() => createPassingFailures(showError));
  const [known, setKnown] = useState<Replicas>();
  const [desired = 0, setDesired] = useState<number>();
  // Enter on the slider clicks this button instead of calling submit itself, so the keyboard and
  // the mouse take the same way.
  const scaleButton = useRef<HTMLButtonElement>(null);
  // Before the answer, current counts as 0 and wanted is undefined. Afterwards the button is
  // enabled if the choice differs from either number. With 3 current and 5 wanted, choosing 3 is
  // allowed, and it makes the cluster stop trying for 5.
  const { current = 0, wanted } = known ?? {};
  // The slider reaches at least 100 and otherwise twice the current number: 30 replicas give 100,
  // and 80 give 160.
  const max = Math.max(100, 2 * current);

  // The choice begins at the current number, not at the wanted one. A rejection is swallowed, as
  // it comes when the modal is closed and the reading aborted. The promise is a dependency, so
  // another one would be followed in turn.
  useEffect(() => {
    replicas.then((answer) => {
      setKnown(answer);
      setDesired(answer.current);
    }, noop);
  }, [replicas]);

  const submit = async () => {
    // Takes back the failure of an earlier try before the next one starts. The selfLink is the
    // key, and it has to be the same one as in the call that shows the failure.
    failures.forget(object.selfLink);
    const scaled = await scale(object.selfLink, desired, object.metadata.uid);

    if (scaled.isOk) {
      // Closes the modal by answering it, which also lets the caller's wait come to its end.
      respond();
    } else {
      failures.show(
        object.selfLink,
        `Failed to scale ${object.kind}: ${formatUnknownError(scaled.error)}`,
        { clusterId },
      );
    }
  };

  return (
    <TitledModal
      title={
        <>
          Scale {object.kind} <b>{object.getScopedName()}</b>
        </>
      }
      onClose={respond}
      action={
        // Where some can't be made, one may want to be content with those that are there.
        <PrimaryButton
          ref={scaleButton}
          $enabled={known !== undefined && (desired !== current || desired !== wanted)}
          $onClick={submit}
        >
          Scale
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <PlaceLine namespaces={[object.getNs()]} clusterId={clusterId} cluster={clusterName.get()} />
      {known ? (
        <>
          <P $font={{ bold: true }}>Current replica scale: {current}</P>
          <P>Desired number of replicas: {desired}</P>
          <Div $flex={{ verticalAlign: "center", gap: "s" }}>
            <Icon
              material="remove_circle_outline"
              aria-label="Fewer"
              onClick={() => setDesired(clamp(desired - 1, 0, max))}
            />
            <Slider
              autoFocus
              aria-label="Desired number of replicas"
              value={desired}
              max={max}
              onChange={setDesired}
              onEnter={() => scaleButton.current?.click()}
            />
            <Icon
              material="add_circle_outline"
              aria-label="More"
              onClick={() => setDesired(clamp(desired + 1, 0, max))}
            />
          </Div>
          {current < 10 && desired > 90 && (
            <Div
              $flex={{ verticalAlign: "center", horizontalAlign: "center", gap: "xxs" }}
              $color="warning"
              $font={{ size: "xs" }}
            >
              <Icon smallest material="warning" />
              High number of replicas may cause cluster performance issues
            </Div>
          )}
        </>
      ) : (
        <Spinner $margin="auto" />
      )}
    </TitledModal>
  );
};

export const scaleModal = getModalInjectableBunch({
  kind: scaleModalKind,
  Component: ScaleDialog,
  // The answer carries no value, as the caller only waits for the modal to be gone.
  onClose: () => undefined,
});

/**
 * Callers open the modal through this and needn't know its component.
 */
export const openScaleModalInjectable = getModalOpenerInjectable(scaleModalKind);
