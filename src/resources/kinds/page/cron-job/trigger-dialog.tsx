/*
 * Asks for a job name and triggers a cron job by hand. The dialog is a child of the application's
 * root and shows as long as its shared state holds a trigger; closing it clears that state. The
 * typed name lives in a second shared state and not in the component, as the action behind the
 * Trigger button takes no name from here.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { systemNameValidator } from "#ui/components/inputs/validators.ts";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Label } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  cronJobTriggerDialogStateInjectable,
  cronJobTriggeredJobNameStateInjectable,
  longestJobName,
  type Trigger,
  triggerCronJobInjectable,
} from "./trigger.ts";

const TriggerDialog = observer(({ cronJob, defaultJobName }: Trigger) => {
  const inputId = useId();
  // Holds the trigger that this dialog was opened with. It is written to here, to close the
  // dialog, and read by the outer component.
  const state = useInject(cronJobTriggerDialogStateInjectable);
  const jobName = useInject(cronJobTriggeredJobNameStateInjectable);
  const trigger = useInject(triggerCronJobInjectable);
  // MobX wants observable state changed inside an action, hence the wrapping, here and for the
  // typed name, which is also put in lower case.
  const close = () => runInAction(() => state.set(undefined));

  return (
    <Dialog isOpen close={close}>
      <DialogHeader onClose={close}>
        Trigger CronJob <b>{cronJob.name}</b>
      </DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "xs" }}>
        <Label htmlFor={inputId}>Job Name *</Label>
        <Input
          id={inputId}
          required
          autoFocus
          trim
          placeholder={defaultJobName}
          maxLength={longestJobName}
          validators={systemNameValidator}
          value={jobName.get()}
          onChange={(typed) => runInAction(() => jobName.set(typed.toLowerCase()))}
        />
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <PrimaryButton $onClick={trigger}>Trigger</PrimaryButton>
      </DialogFooter>
    </Dialog>
  );
});

/**
 * Split from the dialog itself, so that the inner component mounts with a trigger at hand and its
 * hooks need not deal with a missing one.
 */
const CronJobTriggerDialog = observer(() => {
  const trigger = useInject(cronJobTriggerDialogStateInjectable).get();

  return trigger && <TriggerDialog {...trigger} />;
});

export const cronJobTriggerDialogInjectable = getInjectable({
  id: "cron-job-trigger-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  // Hands over the component itself, not an element, so the root is what renders it.
  instantiate: () => CronJobTriggerDialog,
});
