/**
 * English for widget playback and the triangle's two positions, keyed by Russian.
 */
export default {
  "Играет в виджете": "Playing in the widget",
  "Треугольник вершиной вверх": "Point the triangle up",
  "Треугольник вершиной вниз": "Point the triangle down",
};
