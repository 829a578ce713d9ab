/*
 * Lets the user set how often a template may answer in 24 hours and how long one answer may take.
 * The dialog fills its fields from the template's record, turns the typed text back into numbers
 * or no limit on Save, and writes them through the permission actions. Closing it in another way
 * writes nothing. It can be opened from the permission rows or by a host call, which first finds
 * the owning extension and waits for the records.
 */
import { useState } from "react";
import { askAiFunctionOwnerInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import { openAskAiTemplateLimitsHostInjectionToken } from "#core/ask-ai-templates/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import type { TemplateRecordRef } from "../records.ts";
import { permissionActionsInjectable } from "./permission-actions.ts";
import { recordStoreInjectable } from "./record-store.ts";

const limitsModalKind = getModalKind<[ref: TemplateRecordRef]>()("ask-ai-template-limits");

const minute = 60_000;

/** An empty field stands for no limit, and so does what is no number. */
const toLimit = (text: string) => {
  // Text such as "abc" becomes NaN, which fails the comparison with 0, and so do "0" and "-3";
  // each of them ends as null.
  const limit = Number(text);

  return text.trim() !== "" && limit > 0 ? limit : null;
};

const Limits = ({ input: [ref] }: ModalProps<[ref: TemplateRecordRef]>) => {
  const respond = useRespondFromModal(limitsModalKind);
  const { setDailyCap, setDurationCap } = useInject(permissionActionsInjectable);
  const { dailyCap, durationCapMs, totalUses } = useInject(recordStoreInjectable).find(ref);
  const [uses, setUses] = useState(String(dailyCap ?? ""));
  // The stored milliseconds are shown as minutes: 90000 becomes "1.5". A cap of null leaves the
  // field empty.
  const [minutes, setMinutes] = useState(durationCapMs ? String(durationCapMs / minute) : "");

  return (
    <TitledModal
      title={`Limits of "${ref.title}"`}
      onClose={() => respond()}
      action={
        <PrimaryButton
          $onClick={() => {
            const most = toLimit(uses);
            const longest = toLimit(minutes);
            // Null passes through as no limit, and a fraction is rounded up to a whole number of
            // answers: 2.5 becomes 3 and 0.2 becomes 1, so rounding can't yield a cap of 0.
            setDailyCap(ref, most && Math.ceil(most));
            // Minutes may be fractions, so 0.5 is stored as 30000 ms.
            setDurationCap(ref, longest && longest * minute);
            respond();
          }}
        >
          Save
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Setting
        title="Answers in 24 hours"
        inputId="answers-in-24-hours"
        hint={`Leave it empty for no limit. Answers so far: ${totalUses}.`}
      >
        <TextInput
          id="answers-in-24-hours"
          type="number"
          min={1}
          value={uses}
          onChange={({ currentTarget }) => setUses(currentTarget.value)}
        />
      </Setting>
      <Setting
        title="Minutes for one answer"
        inputId="minutes-for-one-answer"
        hint="Leave it empty for no limit."
      >
        <TextInput
          id="minutes-for-one-answer"
          type="number"
          min={0}
          value={minutes}
          onChange={({ currentTarget }) => setMinutes(currentTarget.value)}
        />
      </Setting>
    </TitledModal>
  );
};

export const limitsModal = getModalInjectableBunch({
  kind: limitsModalKind,
  Component: Limits,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openLimitsModalInjectable = getModalOpenerInjectable(limitsModalKind);

export const openAskAiTemplateLimitsHostInjectable = provide(
  openAskAiTemplateLimitsHostInjectionToken,
  (di) =>
    async ({ template: { id, title }, scopeIds }) => {
      const owner = di.injectMany(askAiFunctionOwnerInjectionToken)[0]?.(scopeIds);

      if (owner) {
        // The dialog copies the caps into its fields only at its first render. Opened before the
        // records are loaded, it would show defaults, and saving would change nothing.
        await di.inject(recordStoreInjectable).untilLoaded();
        await di.inject(openLimitsModalInjectable)({
          extensionName: owner.name,
          templateId: id,
          title,
          use: "answer",
        });
      }
    },
);
