import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useId } from "react";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { useDraft } from "#ui/components/inputs/use-draft.ts";
import { Div, Label, P } from "#ui/elements/elements.ts";

/** One setting: what it is, what changes it, and what to know about it. */
export const Setting = ({
  id,
  title,
  hint,
  problem,
  inputId,
  children,
}: {
  /** For who leads the user to it. */
  readonly id?: string | undefined;
  readonly title: string;
  readonly hint?: ReactNode;
  /** What is wrong with what was set. It takes the place of the hint. */
  readonly problem?: string | undefined;
  /** Of the input that the title names. */
  readonly inputId?: string | undefined;
  readonly children: ReactNode;
}) => (
  <Div id={id} $flex={{ direction: "vertical", gap: "xs" }}>
    <Label htmlFor={inputId} $font={{ size: "s", bold: "600" }} $color="textHighlight">
      {title}
    </Label>
    {children}
    {(problem || hint) && (
      <P
        $font={{ size: "xs", lineHeight: "normal" }}
        $color={problem ? "critical" : "textMuted"}
        aria-live="polite"
      >
        {problem || hint}
      </P>
    )}
  </Div>
);

type TextSettingProps = Omit<ComponentProps<typeof TextInput>, "title" | "value"> & {
  /** Of the setting, not of its field. */
  readonly id?: string | undefined;
  readonly title: string;
  readonly hint?: ReactNode;
  readonly value: string | undefined;
  /** Called once the user is done with the text: on Enter, or as he leaves the field. */
  readonly onCommit: (text: string | undefined) => unknown;
  /** Says what is wrong with a text, which is then not handed over. */
  readonly getProblem?: (text: string) => string | undefined;
  /** Stands behind the field. */
  readonly trailing?: ReactNode;
};

export const TextSetting = ({
  id,
  title,
  hint,
  value = "",
  onCommit,
  getProblem,
  trailing,
  ...props
}: TextSettingProps) => {
  const inputId = useId();
  const { text, setDraft, problem, commit } = useDraft({
    value,
    onCommit: (draft) => onCommit(draft.trim() || undefined),
    getProblem: (draft) => (draft.trim() ? getProblem?.(draft.trim()) : undefined),
  });

  return (
    <Setting id={id} title={title} hint={hint} problem={problem} inputId={inputId}>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <TextInput
          id={inputId}
          spellCheck={false}
          aria-invalid={Boolean(problem)}
          {...props}
          value={text}
          onChange={({ currentTarget }) => setDraft(currentTarget.value)}
          onBlur={commit}
          onKeyDown={({ key }) => {
            if (key === "Enter") {
              commit();
            }
          }}
        />
        {trailing}
      </Div>
    </Setting>
  );
};

/** A setting with a text that is kept in a box. */
export const TextBoxSetting = observer(
  ({
    box,
    ...props
  }: Omit<TextSettingProps, "value" | "onCommit"> & {
    readonly box: IObservableValue<string | undefined>;
  }) => (
    <TextSetting
      {...props}
      value={box.get()}
      onCommit={(text) => runInAction(() => box.set(text))}
    />
  ),
);
