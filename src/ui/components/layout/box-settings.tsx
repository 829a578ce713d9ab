import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useEffect } from "react";
import type { NumericPreferencePresenter } from "#settings/user-preferences/numeric-presenter/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import type { SelectOption } from "#ui/components/select/options.ts";
import { Select, type SelectProps } from "#ui/components/select/select.tsx";
import { Setting } from "./setting.tsx";

type SettingProps = Omit<ComponentProps<typeof Setting>, "children" | "inputId">;

/** A setting that is either on or off. */
export const SwitchBoxSetting = observer(
  ({
    box,
    label,
    ...props
  }: SettingProps & {
    readonly label: ReactNode;
    readonly box: IObservableValue<boolean>;
  }) => (
    <Setting {...props}>
      <Switch checked={box} onChange={(checked) => runInAction(() => box.set(checked))}>
        {label}
      </Switch>
    </Setting>
  ),
);

/** A setting with one of several values. A cross leads back to the default, unless that is selected. */
export const SelectSetting = observer(
  <Value,>({
    inputId,
    options,
    value,
    defaultValue,
    onSelect,
    select,
    ...props
  }: SettingProps & {
    readonly inputId: string;
    readonly options: readonly SelectOption<Value>[];
    readonly value: Value;
    readonly defaultValue: Value;
    readonly onSelect: (value: Value) => unknown;
    readonly select?: Partial<SelectProps<SelectOption<Value>>>;
  }) => (
    <Setting inputId={inputId} {...props}>
      <Select
        {...select}
        id={inputId}
        options={options}
        value={value}
        isClearable={value !== defaultValue}
        onChange={(option) => onSelect(option ? option.value : defaultValue)}
      />
    </Setting>
  ),
);

/** A setting with a number within bounds. */
export const NumberSetting = observer(
  ({
    inputId,
    presenter: { min, value, set, commit },
    ...props
  }: SettingProps & {
    readonly inputId: string;
    readonly presenter: NumericPreferencePresenter;
  }) => {
    // A field that goes while the user is in it tells nobody that it has lost the focus.
    useEffect(() => commit, [commit]);

    return (
      <Setting inputId={inputId} {...props}>
        <TextInput
          id={inputId}
          type="number"
          min={min}
          value={value.get()}
          onChange={({ currentTarget }) => set(currentTarget.value)}
          onBlur={commit}
        />
      </Setting>
    );
  },
);
