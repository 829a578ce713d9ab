/**
 * Fixed sentences that tell the user why installing, local extensions or publishing is ruled out.
 */
export const notInSafeMode =
  "Ostrel is running in safe mode, which leaves out all extensions. Restart it to install one.";
export const noLocalExtensions = "Your organization does not allow local extensions.";
export const noPublishing = "Your organization does not allow publishing extensions.";
