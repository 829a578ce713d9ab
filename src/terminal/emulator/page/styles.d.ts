/**
 * Lets TypeScript accept imports of stylesheets, such as the library's own.
 */
declare module "*.css";
