/** The kind of the page where the user looks after his extensions. */
export const extensionsPreferencePageKind = "extensions-preferences";
