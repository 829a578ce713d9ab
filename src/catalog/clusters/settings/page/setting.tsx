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

/** Hands a text over once the user is done with it: on Enter, or as he leaves the field. */
export const TextSetting = observer(
  ({
    title,
    hint,
    value,
    onCommit = (text) => runInAction(() => value.set(text)),
    trailing,
    ...props
  }: Omit<ComponentProps<typeof TextInput>, "title" | "value"> & {
    readonly title: string;
    readonly hint?: ReactNode;
    readonly value: Pick<IObservableValue<string | undefined>, "get" | "set">;
    readonly onCommit?: (text: string | undefined) => unknown;
    /** Stands behind the field. */
    readonly trailing?: ReactNode;
  }) => {
    const inputId = useId();
    const [draft, setDraft] = useState<string>();

    const commit = () => {
      if (draft !== undefined) {
        onCommit(draft.trim() || undefined);
        setDraft(undefined);
      }
    };

    return (
      <Setting title={title} hint={hint} inputId={inputId}>
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <TextInput
            id={inputId}
            spellCheck={false}
            {...props}
            value={draft ?? value.get() ?? ""}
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
  },
);
