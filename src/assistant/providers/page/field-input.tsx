/*
 * Renders one field of a provider's form, with its label, input, errors and hint, and registers it
 * for the token that the declared kinds use. The value and its validity come in as observables and
 * changes go out through `setValue`, so the component keeps no state of its own.
 */
import { observer } from "mobx-react";
import { useId } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div, Label, TextArea } from "#ui/elements/elements.ts";
import { AiProviderInstanceFieldInput, type FieldInputProps } from "../contracts.ts";

/**
 * Other types, such as the "string" of most fields, become plain text inputs. "textarea" is dealt
 * with before this is called.
 */
const typeOf = (type: string) => (type === "password" || type === "number" ? type : "text");

/**
 * Has to be an observer, as it reads the observables while rendering and would otherwise not
 * follow typing or a newly loaded form.
 */
const FieldInput = observer(
  ({ value, setValue, fieldDef, validity, isEnvConfigured, onBlur }: FieldInputProps) => {
    const id = useId();
    const { label, required, type, placeholder, hint } = fieldDef;
    const isConfigured = isEnvConfigured.get();
    const { isValid, errors } = validity.get();
    const current = value.get();

    // A field set by the environment is disabled and shown empty, with the placeholder telling
    // why, so the value in use isn't displayed. An undefined value means that the field is
    // untouched: a required one in a new form isn't marked as wrong until the user has typed in
    // it, even if the text is then deleted again.
    const props = {
      id,
      value: isConfigured ? "" : String(current ?? ""),
      placeholder: isConfigured ? "Configured via environment variable." : placeholder,
      "aria-invalid": !isValid && current !== undefined,
      $enabled: !isConfigured,
      ...(onBlur && { onBlur }),
    };

    // Only fields of type "number" hold numbers. The others keep the text as typed, so a
    // half-written "0." isn't changed under the user's hands.
    const change = (text: string) => setValue(type === "number" ? Number.parseFloat(text) : text);

    return (
      <Div $flex={{ direction: "vertical", gap: "xxs" }}>
        <Label htmlFor={id}>
          <Heading.Subsection>
            {label}
            {required && " *"}
          </Heading.Subsection>
        </Label>
        {type === "textarea" ? (
          <TextArea
            {...props}
            rows={4}
            onChange={({ currentTarget }) => change(currentTarget.value)}
            $padding="xs"
            $backgroundColor="backgroundPrimary"
            $border={{ width: "xxs", radius: "m", color: { normal: "grey25", hover: "grey20" } }}
            $color="textHighlight"
            $font={{ size: "s" }}
          />
        ) : (
          <TextInput
            {...props}
            type={isConfigured ? "text" : typeOf(type)}
            autoComplete="off"
            onChange={({ currentTarget }) => change(currentTarget.value)}
          />
        )}
        {!isValid && current !== undefined && (
          <Div $color="critical" $font={{ size: "xs" }}>
            {errors.join(", ")}
          </Div>
        )}
        {hint && (
          <Div $color="textMuted" $font={{ size: "xs" }}>
            {hint}
          </Div>
        )}
      </Div>
    );
  },
);

/**
 * The cast leaves the props unchecked against the token, so the two have to be changed together.
 */
export const AiProviderInstanceFieldInputComponent = getInjectableComponent({
  id: "ai-provider-instance-field-input",
  injectionToken: AiProviderInstanceFieldInput,
  Component: FieldInput as never,
});
