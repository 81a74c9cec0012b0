export default function ThemeEditor() {
  return null;
}
