/** The share of the grouped enrollments that meet a condition, in percent. */
export const percentWhere = (condition: string) =>
  `ROUND(100.0 * SUM(CASE WHEN ${condition} THEN 1 ELSE 0 END) / COUNT(e.EnrollmentID), 1)`

/**
 * A bare SQL condition, kept apart so that it can serve both as the argument of percentWhere and
 * inside a CASE of its own. It works only in a statement that aliases Enrollments as e. With 30
 * completed rows in a group of 40, percentWhere gives 100.0 * 30 / 40 = 75.0; the decimal point in
 * 100.0 keeps the division from being done on integers.
 */
export const IS_COMPLETED = "e.CompletionStatus = 'Completed'"

/**
 * Tables come before the tables that reference them, and the views come last because they read the
 * tables. ActivityDate is text and must start with year and month as YYYY-MM, since the monthly
 * query groups on its first seven characters. A course names both a department and an instructor,
 * and no constraint ties the instructor's own department to the course's. Both views use inner
 * joins, so a course without enrollments is absent rather than shown with zero. Renaming a view
 * column, or the alias e, also affects whatever reads the view or the shared fragments.
 */
export const SCHEMA = `
CREATE TABLE Departments (
  DepartmentID INTEGER PRIMARY KEY,
  DepartmentName TEXT NOT NULL UNIQUE,
  DepartmentCode TEXT NOT NULL UNIQUE,
  DeanName TEXT NOT NULL,
  AnnualGrantBudget REAL NOT NULL
);

CREATE TABLE Instructors (
  InstructorID INTEGER PRIMARY KEY,
  DepartmentID INTEGER NOT NULL,
  InstructorName TEXT NOT NULL,
  AcademicRank TEXT NOT NULL,
  RatingAvg REAL NOT NULL,
  FOREIGN KEY (DepartmentID) REFERENCES Departments(DepartmentID)
);

CREATE TABLE Courses (
  CourseID INTEGER PRIMARY KEY,
  DepartmentID INTEGER NOT NULL,
  InstructorID INTEGER NOT NULL,
  CourseCode TEXT NOT NULL UNIQUE,
  CourseTitle TEXT NOT NULL,
  DeliveryMode TEXT NOT NULL,
  CourseLevel TEXT NOT NULL,
  Credits INTEGER NOT NULL,
  TuitionFee REAL NOT NULL,
  FOREIGN KEY (DepartmentID) REFERENCES Departments(DepartmentID),
  FOREIGN KEY (InstructorID) REFERENCES Instructors(InstructorID)
);

CREATE TABLE Students (
  StudentID INTEGER PRIMARY KEY,
  StudentCode TEXT NOT NULL UNIQUE,
  StudentSegment TEXT NOT NULL,
  FinancialAidTier TEXT NOT NULL,
  State TEXT NOT NULL,
  EnrollYear INTEGER NOT NULL
);

CREATE TABLE Enrollments (
  EnrollmentID INTEGER PRIMARY KEY,
  StudentID INTEGER NOT NULL,
  CourseID INTEGER NOT NULL,
  Term TEXT NOT NULL,
  ActivityDate TEXT NOT NULL,
  StudyHours REAL NOT NULL,
  SubmissionsCount INTEGER NOT NULL,
  FinalScore REAL NOT NULL,
  CompletionStatus TEXT NOT NULL,
  TuitionAmount REAL NOT NULL,
  FOREIGN KEY (StudentID) REFERENCES Students(StudentID),
  FOREIGN KEY (CourseID) REFERENCES Courses(CourseID)
);

CREATE INDEX idx_Instructors_Dept ON Instructors(DepartmentID);
CREATE INDEX idx_Courses_Dept ON Courses(DepartmentID);
CREATE INDEX idx_Courses_Delivery ON Courses(DeliveryMode);
CREATE INDEX idx_Enrollments_Student ON Enrollments(StudentID);
CREATE INDEX idx_Enrollments_Course ON Enrollments(CourseID);
CREATE INDEX idx_Enrollments_Date ON Enrollments(ActivityDate);

CREATE VIEW vw_DepartmentDeliveryOutcomes AS
SELECT
  d.DepartmentName,
  c.DeliveryMode,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  ROUND(AVG(e.StudyHours), 1) AS AvgStudyHours,
  ROUND(AVG(e.FinalScore), 1) AS AvgFinalScore,
  ${percentWhere(IS_COMPLETED)} AS CompletionRatePct,
  ROUND(SUM(e.TuitionAmount), 2) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON c.CourseID = e.CourseID
INNER JOIN Departments d ON d.DepartmentID = c.DepartmentID
GROUP BY d.DepartmentName, c.DeliveryMode
ORDER BY TotalTuition DESC;

CREATE VIEW vw_CoursePerformanceSummary AS
SELECT
  c.CourseCode,
  c.CourseTitle,
  d.DepartmentName,
  c.DeliveryMode,
  c.CourseLevel,
  COUNT(e.EnrollmentID) AS EnrollmentCount,
  ROUND(AVG(e.StudyHours), 1) AS AvgStudyHours,
  ROUND(AVG(e.FinalScore), 1) AS AvgFinalScore,
  ROUND(SUM(e.TuitionAmount), 2) AS TotalTuition
FROM Enrollments e
INNER JOIN Courses c ON c.CourseID = e.CourseID
INNER JOIN Departments d ON d.DepartmentID = c.DepartmentID
GROUP BY c.CourseID, c.CourseCode, c.CourseTitle, d.DepartmentName, c.DeliveryMode, c.CourseLevel
ORDER BY EnrollmentCount DESC;`
