import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useId, useState } from "react";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { Div, Label, P } from "#ui/elements/elements.ts";

/** One setting: what it is, what changes it, and what to know about it. */
export const Setting = ({
  title,
  hint,
  inputId,
  children,
}: {
  readonly title: string;
  readonly hint?: ReactNode;
  /** Of the input that the title names. */
  readonly inputId?: string | undefined;
  readonly children: ReactNode;
}) => (
  <Div $flex={{ direction: "vertical", gap: "xs" }}>
    <Label htmlFor={inputId} $font={{ size: "s", bold: "600" }} $color="textHighlight">
      {title}
    </Label>
    {children}
    {hint && (
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        {hint}
      </P>
    )}
  </Div>
);

type TextSettingProps = Omit<ComponentProps<typeof TextInput>, "title" | "value"> & {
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
  title,
  hint,
  value = "",
  onCommit,
  getProblem,
  trailing,
  ...props
}: TextSettingProps) => {
  const inputId = useId();
  const [draft, setDraft] = useState<string>();
  const problem = draft?.trim() && getProblem?.(draft.trim());

  const commit = () => {
    if (draft !== undefined && !problem) {
      onCommit(draft.trim() || undefined);
      setDraft(undefined);
    }
  };

  return (
    <Setting title={title} hint={problem || hint} inputId={inputId}>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <TextInput
          id={inputId}
          spellCheck={false}
          aria-invalid={Boolean(problem)}
          {...props}
          value={draft ?? value}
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

/** For a text that is kept in a box. */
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
