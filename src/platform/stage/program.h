#pragma once

#include "platform/stage/shaders.h"
#include <GLES3/gl3.h>
#include <glm/gtc/type_ptr.hpp>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace stage {

/// A shader program. Uniforms keep their value until they are set again.
class Program {
public:
    Program(const std::string& options, const char* vertex, const char* fragment)
        : Program() // so that the destructor runs even if the driver refuses a shader
    {
        Attach(GL_VERTEX_SHADER, options, vertex);
        Attach(GL_FRAGMENT_SHADER, options, fragment);
        glLinkProgram(id);
        DropParts(); // the linked program is a copy, and the shaders would still take megabytes
        GLint good = 0;
        glGetProgramiv(id, GL_LINK_STATUS, &good);
        if (!good)
            Fail("link", [&](char* text) { glGetProgramInfoLog(id, 2000, nullptr, text); });
    }
    ~Program() { glDeleteProgram(id); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void Use() const { glUseProgram(id); }
    void Set(const char* name, float v) { glUniform1f(Find(name), v); }
    void Set(const char* name, glm::vec2 v) { glUniform2fv(Find(name), 1, glm::value_ptr(v)); }
    void Set(const char* name, glm::vec3 v) { glUniform3fv(Find(name), 1, glm::value_ptr(v)); }
    void Set(const char* name, glm::vec4 v) { glUniform4fv(Find(name), 1, glm::value_ptr(v)); }
    void Set(const char* name, const glm::mat4& v) { glUniformMatrix4fv(Find(name), 1, GL_FALSE, glm::value_ptr(v)); }
    void Set(const char* name, const std::vector<glm::mat4>& v)
    {
        glUniformMatrix4fv(Find(name), GLsizei(v.size()), GL_FALSE, glm::value_ptr(v[0]));
    }

private:
    Program() = default;

    template <class Read> static void Fail(const char* what, Read read)
    {
        char text[2000] = "";
        read(text);
        throw std::runtime_error(std::string(what) + ": " + text);
    }
    /// Compiles a shader and adds it to the program. `options` and the functions that all shaders share come before its own text.
    void Attach(GLenum kind, const std::string& options, const char* body)
    {
        std::string air = shaderAir, first = air.substr(0, air.find('\n') + 1);
        std::string text = first + options + air.substr(first.size()) + body;
        const char* lines = text.c_str();
        GLuint part = glCreateShader(kind);
        glShaderSource(part, 1, &lines, nullptr);
        glCompileShader(part);
        glAttachShader(id, part);
        glDeleteShader(part); // when the program no longer needs it
        GLint good = 0;
        glGetShaderiv(part, GL_COMPILE_STATUS, &good);
        if (!good)
            Fail("shader", [&](char* log) { glGetShaderInfoLog(part, 2000, nullptr, log); });
    }
    /// Releases the shaders from which the program was linked.
    void DropParts() const
    {
        GLuint parts[2];
        GLsizei count = 0;
        glGetAttachedShaders(id, 2, &count, parts);
        for (GLsizei i = 0; i < count; ++i)
            glDetachShader(id, parts[i]);
    }
    /// Returns the location of a uniform, which is looked up once.
    GLint Find(const char* name)
    {
        auto found = places.find(name);
        return found != places.end() ? found->second : places[name] = glGetUniformLocation(id, name);
    }
    GLuint id = glCreateProgram();
    std::map<std::string, GLint> places;
};

/// Allocates a texture that can be drawn to and read by shaders.
inline void MakePicture(GLuint texture, int width, int height)
{
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
    for (GLenum filter : { GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER })
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum wrap : { GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T })
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
}

}
