export default {
  "Треугольник вершиной вверх": "Point the triangle up",
  "Треугольник вершиной вниз": "Point the triangle down",
};
