/*
 * Shows the answers that extensions have asked for in the background, as a status bar item and as
 * a dialog it opens. Both read the same observable list of runs, so a new run, fresh output or an
 * ended run updates them without further calls. The code here keeps no state of its own; its one
 * action on a run is to call that run's stop.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Code } from "#ui/components/texts/code.tsx";
import { Div, P, Button as PlainElement, Span } from "#ui/elements/elements.ts";
import { statusBarItemInjectionToken } from "#workspace/status-bar/contracts.ts";
import { ProcessesIcon } from "./approval-dialog.tsx";
import { type AnswerRun, answerRunsInjectable, type EndOfRun } from "./runs.ts";

const processesModalKind = getModalKind()("ask-ai-processes");

/**
 * The record type demands a text for each way a run can end, so a new end fails to compile until
 * it has one here.
 */
const ends: Readonly<Record<EndOfRun, string>> = {
  answered: "Answered",
  cancelled: "Stopped",
  "timed-out": "Took too long",
  failed: "Failed",
  denied: "Denied",
  "not-approved": "Not approved",
};

const Process = observer(({ run }: { readonly run: AnswerRun }) => {
  // Undefined while the run goes on, which shows the spinner and the Stop button; once it is set,
  // the text of the end takes their place. The output stays visible either way.
  const end = run.ended.get();
  const output = run.output.get();

  return (
    <Div
      role="listitem"
      aria-label={run.title}
      $flex={{ direction: "vertical", gap: "xs" }}
      $padding="s"
      $border={{ width: "xxs", color: "borderPrimary", radius: "m" }}
    >
      <Div $flex={{ verticalAlign: "center", horizontalAlign: "space-between", gap: "s" }}>
        <Div $flex={{ direction: "vertical", gap: "4xs" }}>
          <Span $color="textHighlight">{run.title}</Span>
          <Span $font={{ size: "xs" }} $color="textMuted">
            {run.extensionName}, {new Date(run.startedAt).toLocaleTimeString()}
          </Span>
        </Div>
        {end ? (
          <Span $font={{ size: "xs" }} $color="textMuted">
            {ends[end]}
          </Span>
        ) : (
          <Div $flex={{ verticalAlign: "center", gap: "s" }}>
            <Spinner $size="s" />
            <Button plain label="Stop" $onClick={run.stop} />
          </Div>
        )}
      </Div>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        {run.asked}
      </P>
      {output && (
        <Code $width="full" $style={{ maxHeight: 160, overflow: "auto", whiteSpace: "pre-wrap" }}>
          {output}
        </Code>
      )}
    </Div>
  );
});

const Processes = observer(() => {
  // The runs come with the latest first, and ended ones stay in the list as history, so the dialog
  // needs no sorting or storing.
  const { all } = useInject(answerRunsInjectable);
  const respond = useRespondFromModal(processesModalKind);

  return (
    <TitledModal
      title="Ask AI background processes"
      width={70}
      closeLabel="Close"
      onClose={() => respond()}
      $flex={{ direction: "vertical", gap: "s" }}
    >
      {all.length === 0 && <P>Nothing has been asked in the background.</P>}
      {all.map((run) => (
        <Process key={run.id} run={run} />
      ))}
    </TitledModal>
  );
});

export const processesModal = getModalInjectableBunch({
  kind: processesModalKind,
  Component: Processes,
  onClose: () => undefined,
});

export const openProcessesModalInjectable = getModalOpenerInjectable(processesModalKind);

const ProcessesItem = observer(() => {
  const { all } = useInject(answerRunsInjectable);
  const open = useInject(openProcessesModalInjectable);
  // Ended runs stay in the list, so its length would count too many. With three runs of which one
  // has ended the label is "Processes (2)", and with none running it is just "Processes".
  const running = all.filter(({ ended }) => ended.get() === undefined).length;

  return (
    <PlainElement
      $flex={{ verticalAlign: "center", gap: "xs" }}
      $tooltip="Ask AI background processes"
      $onClick={() => void open()}
    >
      <ProcessesIcon $size="s" />
      <Span>{running > 0 ? `Processes (${running})` : "Processes"}</Span>
    </PlainElement>
  );
});

/** Shows once there is something to look at. */
export const processesStatusBarItemInjectable = getInjectable({
  id: "ask-ai-processes-status-bar-item",
  injectionToken: statusBarItemInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    const { all } = di.inject(answerRunsInjectable);

    // Visibility counts ended runs as well, so the item stays after the last run has finished and
    // its output can still be read.
    return {
      Component: ProcessesItem,
      position: "right" as const,
      orderNumber: 10,
      isVisible: computed(() => all.length > 0),
    };
  },
});
