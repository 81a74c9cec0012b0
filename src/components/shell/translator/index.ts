export { openTranslator } from "./opening";
export { TranslatorDialog } from "./TranslatorDialog";
