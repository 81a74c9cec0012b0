export function App() {
  return <main>OVK</main>;
}
