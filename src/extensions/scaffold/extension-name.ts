/** A name that npm takes, and that the folder and the code of an extension can have too. */
export const isExtensionName = (name: string): boolean =>
  /^[a-z][a-z\d]*(?:-[a-z\d]+)*$/.test(name) && name.length <= 100;

export const whyNoExtensionName =
  'A name has lower-case letters, digits and single dashes between them, and begins with a letter: "my-extension".';
