/*
 * Offers "Trigger" in the menu of a CronJob and asks for the name of the Job in a modal. The menu
 * item hands the cluster and a descriptor of the CronJob to the opener, and both reach the dialog
 * as its input. The dialog proposes a name, keeps what is typed, and passes the descriptor and the
 * final name to the trigger of that cluster. After a run it closes only when that trigger answers
 * true.
 */
import { useId, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { isCronJob } from "#kube/kinds/cron-job/cron-job.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { PlayCircleIcon } from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { systemNameValidator } from "#ui/components/inputs/validators.ts";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { PlaceLine } from "#ui/components/modals/place.tsx";
import { Label } from "#ui/elements/elements.ts";
import { triggerCronJobInjectable } from "./trigger.tsx";

/** The longest that the name of a job can be. */
const longestJobName = 63;

/** A name that no other job has. What has no room is the end of a long name, and never the time. */
const getJobName = (cronJobName: string) => {
  // The ending is 8 characters of text and 13 digits of milliseconds, 21 in all. That leaves 63 -
  // 21 = 42 for the CronJob's name, so a name of 52 characters loses its last 10 and the result is
  // exactly 63 long.
  const ending = `-manual-${Date.now()}`;

  return `${cronJobName.slice(0, longestJobName - ending.length)}${ending}`;
};

type Trigger = { readonly clusterId: string; readonly cronJob: ResourceDescriptor };

const triggerModalKind = getModalKind<[Trigger]>()("trigger-cron-job");

const TriggerDialog = ({ input: [{ clusterId, cronJob }] }: ModalProps<[Trigger]>) => {
  const inputId = useId();
  // Lets a submit from the input press the button, so that both ways run the same handler.
  const button = useRef<HTMLButtonElement>(null);
  const respond = useRespondFromModal(triggerModalKind);
  const trigger = useInject(triggerCronJobInjectable, clusterId);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);
  // Worked out once, when the dialog mounts. The name holds the current time, so computing it at
  // each render would keep changing the placeholder and the fallback name.
  const [defaultJobName] = useState(() => getJobName(cronJob.name));
  const [jobName, setJobName] = useState(defaultJobName);

  return (
    <TitledModal
      title={
        <>
          Trigger CronJob <b>{cronJob.name}</b>
        </>
      }
      onClose={respond}
      action={
        <PrimaryButton
          $ref={button}
          $onClick={async () => {
            // A field that is empty or holds only spaces falls back to the proposed name. On false
            // the dialog stays open with the typed name, ready for another try.
            if (await trigger(cronJob, jobName.trim() || defaultJobName)) {
              respond();
            }
          }}
        >
          Trigger
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "xs" }}
    >
      <PlaceLine
        namespaces={[cronJob.namespace]}
        clusterId={clusterId}
        cluster={clusterName.get()}
      />
      <Label htmlFor={inputId}>Job Name *</Label>
      <Input
        id={inputId}
        required
        autoFocus
        trim
        placeholder={defaultJobName}
        maxLength={longestJobName}
        validators={systemNameValidator}
        value={jobName}
        onChange={(typed) => setJobName(typed.toLowerCase())}
        // It takes no second click while it is at work.
        onSubmit={() => button.current?.click()}
      />
    </TitledModal>
  );
};

export const triggerModal = getModalInjectableBunch({
  kind: triggerModalKind,
  Component: TriggerDialog,
  onClose: () => undefined,
});

export const openTriggerModalInjectable = getModalOpenerInjectable(triggerModalKind);

export const triggerMenuItemInjectable = getInjectable({
  id: "trigger-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const openModal = di.inject(openTriggerModalInjectable);

    // An object of another kind gets an empty list, which adds no item. For a CronJob only its
    // descriptor goes to the modal, not the whole object.
    return (object) =>
      isCronJob(object)
        ? {
            id: "trigger-cron-job",
            kind: "action",
            labelText: "Trigger",
            Icon: PlayCircleIcon,
            orderNumber: 10,
            onClick: () => openModal({ clusterId, cronJob: getResourceDescriptor(object) }),
          }
        : [];
  },
});
