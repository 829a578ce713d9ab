export type EnabledProps = {
  /** Decides alone when it is given. */
  readonly $enabled?: boolean | undefined;
  readonly $disabled?: boolean | undefined;
};

/** Whether an element with these props refuses to act. */
export const isDisabled = ({ $enabled, $disabled }: EnabledProps): boolean =>
  typeof $enabled === "boolean" ? !$enabled : $disabled === true;
