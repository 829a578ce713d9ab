/*
 * Holds the labelled fields that the create dialogs share. Their values live in the form around
 * them: a field gets its value and a setter, and keeps only a generated id that ties label and
 * control together.
 */
import { type ReactNode, useId } from "react";
import { NamespaceSelect } from "#resources/lists/namespaces/page/namespace-select.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { systemNameValidator } from "#ui/components/inputs/validators.ts";
import { Div, Label } from "#ui/elements/elements.ts";

/** A part of a form under its label. */
export const Field = ({
  label,
  htmlFor,
  children,
}: {
  readonly label: string;
  /**
   * Has to equal the id of the control among the children, or the label won't belong to it.
   */
  readonly htmlFor?: string;
  readonly children: ReactNode;
}) => (
  <Div $flex={{ direction: "vertical", gap: "xs" }} $flexChild $style={{ minWidth: 0 }}>
    <Label htmlFor={htmlFor} $font={{ bold: "600" }} $color="textHighlight">
      {label}
    </Label>
    {children}
  </Div>
);

type NameProps = {
  readonly label: string;
  readonly placeholder: string;
  readonly name: string;
  readonly setName: (name: string) => void;
  /** Roles may have any name, all else only one that could be that of a host. */
  readonly isSystemName?: boolean;
};

/**
 * A system name gets trimming and validators; for a free name the spread adds nothing, and the
 * field is merely required.
 */
export const NameField = ({
  label,
  placeholder,
  name,
  setName,
  isSystemName = true,
}: NameProps) => {
  const id = useId();

  return (
    <Field label={label} htmlFor={id}>
      <Input
        id={id}
        required
        autoFocus
        placeholder={placeholder}
        {...(isSystemName && { trim: true, validators: systemNameValidator })}
        value={name}
        onChange={setName}
      />
    </Field>
  );
};

/**
 * Both the namespace that forms start with and the one that a cleared selection falls back to.
 */
export const defaultNamespace = "default";

export const NamespaceField = ({
  clusterId,
  namespace,
  setNamespace,
}: {
  readonly clusterId: string;
  readonly namespace: string;
  readonly setNamespace: (namespace: string) => void;
}) => {
  // Generated per instance, so that two fields on one page don't share an id.
  const id = useId();

  return (
    <Field label="Namespace" htmlFor={id}>
      <NamespaceSelect
        id={id}
        clusterId={clusterId}
        placeholder="Namespace"
        value={namespace}
        onChange={(option) => setNamespace(option?.value ?? defaultNamespace)}
      />
    </Field>
  );
};
